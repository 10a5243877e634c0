// The linter's rule for the JavaScript engine of the phone. `biome.json` runs it on every file in `src/`. Most functions
// that the engine lacks are unknown to the compiler, too: see `lib` in `tsconfig.json`.
import { ast, defineRule, registerDiagnostic } from '@biomejs/runtime/plugin';

export const phoneEngine = defineRule({
  query: ast('JS_STATIC_MEMBER_EXPRESSION'),
  run(node) {
    if (!node.text.endsWith('.toSorted')) return;
    registerDiagnostic(node, 'error', 'The JavaScript engine of the phone has no toSorted. Sort a copy.');
  },
});
