// Generates the covers of the sample books: their titles on images from the folder media/.
//   node local-backend/books/makeCovers.mjs
import { readFileSync } from 'node:fs';
import { chromium } from 'playwright-core';
import { chromiumOptions } from '../../scripts/browser.mjs';

/**
 * Each key is the path of an edition's folder next to this script, where its cover.jpg is written.
 * The long English title gets a smaller size than the default of 62.
 */
const COVERS = {
  'five-quiet-minutes/zh-Hans': { title: '清晨五分钟', picture: 'cover-1.jpg', ink: '#fffaf0' },
  'five-quiet-minutes/en': { title: 'Five Quiet Minutes', picture: 'cover-1.jpg', ink: '#fffaf0', size: 46 },
  'tea-in-the-rain/zh-Hans': { title: '雨季茶事', picture: 'cover-5.jpg', ink: '#24433b' },
  'walking-slowly/zh-Hans': { title: '慢慢走', picture: 'cover-2.jpg', ink: '#4a2a1c' },
  'letters-to-the-night/zh-Hans': { title: '给夜晚的信', picture: 'cover-6.jpg', ink: '#f4f1e4' },
};

/**
 * The picture is embedded as base64, because a page filled through setContent cannot load local
 * files. At size 62 the letters are spaced out, at 46 they are not.
 */
const page = ({ title, picture, ink, size = 62 }) => `<!doctype html><style>
  body { margin: 0; height: 720px; color: ${ink}; font-family: 'Noto Serif CJK SC', serif;
    background: url(data:image/jpeg;base64,${readFileSync(`${import.meta.dirname}/../media/${picture}`, 'base64')}) center / cover }
  h1 { position: absolute; top: 56px; right: 52px; margin: 0; padding-right: 18px; border-right: 1.5px solid;
    writing-mode: vertical-rl; font-size: ${size}px; line-height: 1; letter-spacing: ${size > 50 ? '.14em' : 0} }
</style><h1>${title}</h1>`;

const browser = await chromium.launch(chromiumOptions());
/**
 * The viewport is also the size of the covers, as the screenshot takes just the visible area.
 */
const sheet = await browser.newPage({ viewport: { width: 480, height: 720 } });
// The page is reused, so each cover has to be saved before the next one is set.
for (const [edition, cover] of Object.entries(COVERS)) {
  await sheet.setContent(page(cover));
  await sheet.screenshot({ path: `${import.meta.dirname}/${edition}/cover.jpg`, type: 'jpeg', quality: 84 });
}
// An open browser would keep the script from ending.
await browser.close();
