// node scripts/pages.mjs: reads three texts in the reader with a dozen text settings, and counts flaws in their layout.
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { tsImport } from 'tsx/esm/api';
import { chromiumOptions, PHONE } from './browser.mjs';
import { readPages } from './pages/readPages.mjs';
import { buildWeb, webBuild } from './prepare.mjs';

/** Width and height of the phone, text size of its system, and settings of the reader. */
const KINDS_OF_TYPE = [
  [390, 844, 1, {}],
  [360, 640, 1, {}],
  [390, 844, 1, { fontSize: 14, pageWidth: 'wide' }],
  [390, 844, 1, { fontSize: 16, letterSpacing: 0.05 }],
  [360, 640, 1, { fontSize: 20, lineHeight: 1.5, pageWidth: 'narrow' }],
  [390, 844, 1, { fontSize: 20, pageWidth: 'wide' }],
  [390, 844, 1, { fontSize: 28, lineHeight: 2 }],
  [390, 844, 1, { fontSize: 32 }],
  [360, 640, 1, { fontSize: 32, pageWidth: 'wide' }],
  [390, 844, 1.3, {}],
  [360, 640, 1.3, { fontSize: 16, letterSpacing: 0.1 }],
  [390, 844, 1.6, { fontSize: 16, pageWidth: 'wide' }],
];
const TEXTS = {
  'an essay': '/contents/wiki/pao-cha',
  'a talk': '/contents/archive/kettle-7m30',
  'a long talk': '/contents/archive/RiverYear-1',
};
const MOST_PAGES = 60;
const LOOSE = 0.15;

buildWeb();
const { startBackend } = await tsImport('../local-backend/server.ts', import.meta.url);
const { createControl } = await tsImport('../local-backend/control.ts', import.meta.url);
const backend = await startBackend({ app: { directory: webBuild } });
const total = { pages: 0, wrongBreaks: 0, short: 0, lines: 0, loose: 0 };
try {
  const { page: wikiPage } = await (await fetch(new URL('/api/v1/wiki/pages/pao-cha', backend.url))).json();
  const contentMd = readFileSync(join(import.meta.dirname, 'pages/essay.md'), 'utf8');
  const response = { page: { ...wikiPage, contentMd }, references: [], related: [] };
  await createControl(backend.url).fault({ on: 'getWikiPage', times: KINDS_OF_TYPE.length * 9, response });

  for (const kind of KINDS_OF_TYPE) {
    console.log(describeType(kind));
    const texts = Object.entries(TEXTS).map(async ([name, path]) => {
      const found = await readText(new URL(path, backend.url).href, kind);
      console.log(`  ${name}: ${describe(found)}`);
      for (const what of Object.keys(total)) total[what] += found[what];
    });
    await Promise.all(texts);
  }
} finally {
  await backend.stop();
}
console.log(`All: ${describe(total)}`);
if (total.wrongBreaks > 0 || total.short > 0 || total.loose > total.lines / 100) process.exitCode = 1;

/** Opens a separate browser, because browsers slow down pages in the background. */
async function readText(url, [width, height, scale, settings]) {
  const options = chromiumOptions();
  options.args.push(`--blink-settings=defaultFontSize=${Math.round(16 * scale)}`);
  const browser = await chromium.launch(options);
  try {
    const page = await browser.newPage({ ...PHONE, viewport: { width, height } });
    await page.addInitScript((chosen) => {
      localStorage.setItem('quillspire.reader.settings.v2', JSON.stringify(chosen));
    }, settings);
    await page.goto(url);
    await page.getByRole('button', { name: /^(进入)?阅读模式$/ }).click();
    await page.getByTestId('reader-page-viewport').getByText(/./).first().waitFor();
    return await page.evaluate(`(${readPages})(${MOST_PAGES}, ${LOOSE})`);
  } finally {
    await browser.close();
  }
}

function describeType([width, height, scale, settings]) {
  return `${width} by ${height}, text × ${scale}, ${JSON.stringify(settings)}`;
}

function describe({ pages, wrongBreaks, short, lines, loose }) {
  return `${pages} pages, ${wrongBreaks} break a line at the wrong place and ${short} end too early; of ${lines} lines ${loose} are loose`;
}
