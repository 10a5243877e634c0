// @ts-check
// Expo translates only the plugins themselves from TypeScript, and not what they import.

/**
 * Adds code before and after a line of a generated file, unless an earlier run has already done so.
 *
 * @template {{ modResults: { contents: string } }} Project
 * @param {Project} project
 * @param {string} line
 * @param {{ before?: string; after?: string }} code
 */
exports.addCode = (project, line, { before = '', after = '' }) => {
  const { modResults } = project;
  if (!modResults.contents.includes(before || after)) {
    modResults.contents = modResults.contents.replace(line, () => before + line + after);
  }
  return project;
};
