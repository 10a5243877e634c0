// npm run bench: measures the speed of the app, always compared with something else that is measured in the same run.
import { tsImport } from 'tsx/esm/api';
import { assistant } from './bench/assistant.mjs';
import { feed } from './bench/feed.mjs';
import { longLists } from './bench/longLists.mjs';
import { messages } from './bench/messages.mjs';
import { music } from './bench/music.mjs';
import { presses } from './bench/presses.mjs';
import { reader } from './bench/reader.mjs';
import { startup } from './bench/startup.mjs';

const { measurements } = await tsImport('./bench/core.ts', import.meta.url);

for (const { what, against, budget, measure } of [
  ...measurements,
  ...reader,
  ...messages,
  ...presses,
  ...longLists,
  ...assistant,
  music,
  startup,
  ...feed,
]) {
  console.log(`${what}: ${await measure()}\n  against ${against}; at most ${budget}`);
}
