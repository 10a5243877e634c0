// npm start: the built app with its local backend, at one address. `npm start -- --port 9000 --quiet` also works.
import { buildWeb, installMissing, webBuild } from './prepare.mjs';

installMissing();
buildWeb();
const { tsImport } = await import('tsx/esm/api');
process.argv.push('--app', webBuild);
await tsImport('../local-backend/main.ts', import.meta.url);
