// The app for the browser, in dist/: node scripts/build.mjs
import { buildWeb, installMissing } from './prepare.mjs';

installMissing();
buildWeb();
