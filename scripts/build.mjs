// The app for the browser, in dist/: node scripts/build.mjs
// The gallery of the design, in dist-gallery/: node scripts/build.mjs --gallery
import { buildWeb, galleryBuild, installMissing, webBuild } from './prepare.mjs';

installMissing();
buildWeb(process.argv.includes('--gallery') ? galleryBuild : webBuild);
