// Measures how much slower the reader opens a long text than a short one, and turns its pages.
import { chromium } from 'playwright-core';
import { tsImport } from 'tsx/esm/api';
import { chromiumOptions, PHONE } from '../browser.mjs';
import { buildWeb, webBuild } from '../prepare.mjs';
import { median } from './median.mjs';

const ROUNDS = 15;
/** Transcripts of 60,000 characters and of about 300. */
const TALKS = { long: 'RiverYear-1', short: 'q7Rivr-Dusk' };

/** The milliseconds from a press until another page is drawn. */
function pressUntilDrawn(label) {
  const page = () => document.querySelector('[data-testid="reader-page-viewport"]')?.textContent ?? '';
  const before = page();
  const startedAt = performance.now();
  document.querySelector(`[aria-label="${label}"]`).click();
  return new Promise((resolve) => {
    const check = () => {
      const now = page();
      // The next frame begins after this one was drawn.
      if (now !== '' && now !== before) requestAnimationFrame(() => resolve(performance.now() - startedAt));
      else requestAnimationFrame(check);
    };
    check();
  });
}

async function timeReader() {
  buildWeb();
  const { startBackend } = await tsImport('../../local-backend/server.ts', import.meta.url);
  const backend = await startBackend({ app: { directory: webBuild } });
  const browser = await chromium.launch(chromiumOptions());
  const times = { open: { long: [], short: [] }, turn: { long: [], short: [] } };
  try {
    const context = await browser.newContext(PHONE);
    const pages = {};
    for (const [name, id] of Object.entries(TALKS)) {
      pages[name] = await context.newPage();
      await pages[name].goto(new URL(`/contents/archive/${id}`, backend.url).href);
      await pages[name].getByRole('button', { name: '阅读模式', exact: true }).waitFor();
    }
    for (let round = -3; round < ROUNDS; round += 1) {
      for (const name of round % 2 ? ['long', 'short'] : ['short', 'long']) {
        const page = pages[name];
        await page.bringToFront();
        const press = (label) => page.evaluate(pressUntilDrawn, label);
        const open = await press('阅读模式');
        const turn = (await press('下一页')) + (await press('上一页'));
        await page.getByRole('button', { name: '退出阅读模式' }).click();
        await page.getByTestId('reader-page-viewport').waitFor({ state: 'detached' });
        // The first rounds are a warm-up.
        if (round < 0) continue;
        times.open[name].push(open);
        times.turn[name].push(turn / 2);
      }
    }
  } finally {
    await browser.close();
    await backend.stop();
  }
  return times;
}

let measured;
const compare = async (what) => {
  measured ??= timeReader();
  const times = (await measured)[what];
  const [long, short] = [median(times.long), median(times.short)];
  return `${(long / short).toFixed(2)} × (${long.toFixed(0)} ms, ${short.toFixed(0)} ms)`;
};

export const reader = [
  {
    what: 'opening a transcript of 60,000 characters in the reader',
    against: 'one of 300',
    budget: '1.5 ×',
    measure: () => compare('open'),
  },
  {
    what: 'turning a page in it',
    against: 'the same in the short one',
    budget: '1.2 ×',
    measure: () => compare('turn'),
  },
];
