// The linter's rule for who may know whom. `biome.json` runs it on every file in `src/`.
import { ast, defineRule, registerDiagnostic } from '@biomejs/runtime/plugin';

/** A file imports from its own room or from one further down. What has no place here is imported by tests only. */
const ROOMS = [
  'src/gallery',
  'src/routes',
  'src/shell/root',
  'src/features/notes',
  'src/features/hub',
  'src/features/messaging',
  'src/features/contents',
  'src/features/videos',
  'src/features/reader',
  'src/features/engagement',
  'src/features/chat',
  'src/features/zen',
  'src/features/account',
  'src/features/playback',
  'src/features/push',
  'src/features/auth',
  'src/features/profile',
  'src/features/me',
  'src/shell',
  'src/ui',
  // Inside of core: what the app reaches everything through, what it is made of, and what all of them share.
  'src/core/navigation',
  'src/core/userRecords',
  'src/core/serverQueries',
  'src/core/callServer',
  'src/core/bootstrap',
  'src/core/services',
  'src/core/files',
  'src/core/media',
  'src/core/content',
  'src/core/streams',
  'src/core/unsent',
  'src/core/cache',
  'src/core/operations',
  'src/core/session',
  'src/core/storage',
  'src/core/telemetry',
  'src/core/config',
  'src/core/platform',
  'src/core/contract',
  'src/core',
  'assets',
];

export const importOrder = defineRule({
  query: ast('JS_MODULE_SOURCE', 'TS_STRING_LITERAL_TYPE', 'JS_STRING_LITERAL_EXPRESSION'),
  run(node, { filePath }) {
    if (node.kind === 'JS_STRING_LITERAL_EXPRESSION' && !loadsFile(node)) return;
    const file = filePath.slice(filePath.lastIndexOf('/src/') + 1);
    if (/\.test\.tsx?$/.test(file)) return;
    const target = addressOf(node.text.slice(1, -1), file);
    if (!target || roomOf(target) >= roomOf(file)) return;
    const fault =
      roomOf(target) < 0 ? `${target} has no place yet` : `${ROOMS[roomOf(file)]} may not know ${target}`;
    registerDiagnostic(node, 'error', `${fault}. scripts/importOrder.mjs has the order.`);
  },
});

/** `import('…')`, `require('…')`, `jest.mock('…')` and the like. */
const loadsFile = (text) => /^(import|require|jest\.\w+)\b/.test(text.parent?.parent?.parent?.text ?? '');

const isIn = (room, path) => path === room || path.startsWith(`${room}/`) || path.startsWith(`${room}.`);

const roomOf = (path) => ROOMS.findIndex((room) => isIn(room, path));

/** Where the imported file lies in the project; null for a package and for any other text. */
function addressOf(name, importer) {
  if (name.startsWith('@/')) return `src/${name.slice(2)}`;
  if (!/^\.\.?(\/|$)/.test(name)) return null;
  const path = importer.split('/').slice(0, -1);
  for (const part of name.split('/')) {
    if (part === '..') path.pop();
    else if (part !== '.') path.push(part);
  }
  return path.join('/');
}
