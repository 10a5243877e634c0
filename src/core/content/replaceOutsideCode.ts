/**
 * Finds the code between two or more backticks, which may itself contain shorter runs of them. For each index where such
 * code begins, the result has the number of backticks and the end of the code.
 */
export function findLongCode(text: string): Map<number, { marks: number; end: number }> {
  const found = new Map<number, { marks: number; end: number }>();
  const openings = new Map<number, number>();
  for (const { 0: run, index } of text.matchAll(/``+/g)) {
    const opening = openings.get(run.length);
    if (opening !== undefined) found.set(opening, { marks: run.length, end: index + run.length });
    openings.set(run.length, index);
  }
  return found;
}

/**
 * Returns a function that replaces the matches of a pattern in Markdown. Code, and a character behind a backslash, stay
 * as written.
 */
export function createReplacer(
  pattern: string,
  replace: (match: RegExpExecArray) => string,
): (text: string) => string {
  const tokens = new RegExp(`\\\\[^]|(?:\`\`)+|\`[^\`]*\`|${pattern}`, 'gi');
  return (text) => {
    const longCode = findLongCode(text);
    let result = '';
    let done = 0;
    tokens.lastIndex = 0;
    for (let match = tokens.exec(text); match; match = tokens.exec(text)) {
      const { 0: token, index } = match;
      if (/^[\\`]/.test(token)) {
        tokens.lastIndex = longCode.get(index)?.end ?? tokens.lastIndex;
        continue;
      }
      result += text.slice(done, index) + replace(match);
      done = tokens.lastIndex;
    }
    return result + text.slice(done);
  };
}
