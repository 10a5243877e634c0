// Measures the processor time of playing music while the user is on another tab.
import { chromium } from 'playwright-core';
import { tsImport } from 'tsx/esm/api';
import { chromiumOptions, PHONE } from '../browser.mjs';
import { buildWeb, webBuild } from '../prepare.mjs';

const MEASURED_SEC = 15;
const ROUNDS = 4;

/** Processor time in seconds that all processes of the browser have used so far. */
async function processorTime(browser) {
  const session = await browser.newBrowserCDPSession();
  const { processInfo } = await session.send('SystemInfo.getProcessInfo');
  await session.detach();
  return processInfo.reduce((sum, { cpuTime }) => sum + cpuTime, 0);
}

/** Processor time in seconds for a minute of music, while another tab of the app is active. */
async function workOfMinute(url, reducedMotion) {
  const browser = await chromium.launch(chromiumOptions());
  try {
    const page = await browser.newPage({ ...PHONE, reducedMotion });
    await page.goto(new URL('/zen', url).href);
    await page.getByRole('button', { name: '播放全部' }).tap();
    await page.getByRole('tab', { name: /^内容/ }).tap();
    await page.getByRole('tab', { name: /正在播放/ }).waitFor();
    // Waits until the tab is fully rendered.
    await page.waitForTimeout(3000);
    const before = await processorTime(browser);
    await page.waitForTimeout(MEASURED_SEC * 1000);
    return ((await processorTime(browser)) - before) * (60 / MEASURED_SEC);
  } finally {
    await browser.close();
  }
}

export const music = {
  what: 'the processor time for a minute of music, from another tab',
  against: 'the same with reduced motion',
  budget: '1.5 ×',
  async measure() {
    buildWeb();
    const { startBackend } = await tsImport('../../local-backend/server.ts', import.meta.url);
    const backend = await startBackend({ app: { directory: webBuild } });
    const work = { 'no-preference': 0, reduce: 0 };
    try {
      for (let round = 0; round < ROUNDS; round += 1) {
        for (const motion of Object.keys(work)) work[motion] += await workOfMinute(backend.url, motion);
      }
    } finally {
      await backend.stop();
    }
    const [moving, still] = Object.values(work).map((sum) => sum / ROUNDS);
    return `${(moving / still).toFixed(2)} × (${moving.toFixed(1)} s, ${still.toFixed(1)} s)`;
  },
};
