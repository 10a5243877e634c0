// npm start: serves the built app and its local backend at one address. Options: `npm start -- --port 9000 --quiet`.
import { buildWeb, installMissing, webBuild } from './prepare.mjs';

installMissing();
buildWeb();
const { tsImport } = await import('tsx/esm/api');
process.argv.push('--app', webBuild);
await tsImport('../local-backend/main.ts', import.meta.url);
