// node scripts/build.mjs: builds the app for the browser, in dist/.
// node scripts/build.mjs --gallery: builds the gallery of the design, in dist-gallery/.
import { buildWeb, galleryBuild, installMissing, webBuild } from './prepare.mjs';

installMissing();
buildWeb(process.argv.includes('--gallery') ? galleryBuild : webBuild);
