// How soon the next video of the feed moves after a swipe, and what many swipes leave behind.
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { tsImport } from 'tsx/esm/api';
import { chromiumOptions, PHONE } from '../browser.mjs';
import { buildWeb, root, webBuild } from '../prepare.mjs';

const SWIPES = 12;
const FIRST_SWIPES = 10;
const MANY_SWIPES = 200;
/** So many videos further, and back again. */
const LAP = 19;

/** The code that a browser makes while it runs counts as memory, and says nothing of what the app keeps. */
const NOTHING_COMPILED = '--js-flags=--jitless';

/** A serial of 45 free videos, opened at its latest one. */
const SERIES = '/videos?requestId=bench&playlistId=6&archiveId=645';

/** Two pages under each other with a loaded video each, and the few lines that play the one where the list has stopped. */
const BARE_PAGE = `<div id="list" style="position: fixed; inset: 0; overflow-y: auto; scroll-snap-type: y mandatory">
  ${'<video playsinline preload="auto" style="display: block; height: 100%; width: 100%; scroll-snap-align: start"></video>'.repeat(2)}
</div>
<script>
  const videos = [...document.querySelectorAll('video')];
  list.onscrollend = () => videos.forEach((video, page) =>
    page === Math.round(list.scrollTop / list.clientHeight) ? video.play() : video.pause());
</script>`;

/** Notes the time from the lifted finger to the first frame of a video that is under way. */
function watchFrames() {
  window.waits = [];
  let liftedAt = null;
  const note = () => {
    if (liftedAt !== null) window.waits.push(performance.now() - liftedAt);
    liftedAt = null;
  };
  document.addEventListener('touchend', () => (liftedAt = performance.now()), true);
  document.addEventListener(
    'play',
    ({ target: video }) => {
      const start = video.currentTime;
      const onFrame = (_now, { mediaTime }) =>
        mediaTime > start ? note() : video.requestVideoFrameCallback(onFrame);
      video.requestVideoFrameCallback(onFrame);
    },
    true,
  );
}

const median = (values) => values.toSorted((a, b) => a - b)[values.length >> 1];
const rest = (ms) => new Promise((resolve) => setTimeout(resolve, ms));

async function withFeed(measure, ...flags) {
  buildWeb();
  const { startBackend } = await tsImport('../../local-backend/server.ts', import.meta.url);
  const { createTouch } = await tsImport('../../journeys/support/touch.ts', import.meta.url);
  const backend = await startBackend({ app: { directory: webBuild } });
  const options = chromiumOptions();
  const browser = await chromium.launch({ ...options, args: [...options.args, ...flags] });
  try {
    const context = await browser.newContext(PHONE);
    const open = async (url) => {
      const page = await context.newPage();
      await page.goto(url);
      const touch = await createTouch(page);
      const [high, low] = [300, 600].map((y) => ({ x: 195, y }));
      return { page, next: () => touch.swipe(low, high, 120), previous: () => touch.swipe(high, low, 120) };
    };
    const feed = await open(new URL(SERIES, backend.url).href);
    await feed.page.getByTestId('video-play-pause').tap();
    return await measure(feed, open);
  } finally {
    await browser.close();
    await backend.stop();
  }
}

async function timeSwipes({ page, next, previous }, ways) {
  await page.evaluate(watchFrames);
  for (const way of ways) {
    const count = await page.evaluate(() => window.waits.length);
    await (way === 'next' ? next() : previous());
    await page.waitForFunction((before) => window.waits.length > before, count);
    await rest(500);
  }
  return median(await page.evaluate(() => window.waits));
}

const swipeToFrame = () =>
  withFeed(async (feed, open) => {
    const app = await timeSwipes(feed, Array(SWIPES).fill('next'));
    await feed.page.close();
    const bare = await open('about:blank');
    await bare.page.setContent(BARE_PAGE);
    const clip = readFileSync(join(root, 'local-backend/media/clip-45s.mp4')).toString('base64');
    await bare.page.evaluate(async (data) => {
      const blob = await (await fetch(`data:video/mp4;base64,${data}`)).blob();
      const videos = [...document.querySelectorAll('video')];
      await Promise.all(
        videos.map((video) => {
          video.src = URL.createObjectURL(blob);
          return new Promise((resolve) => video.addEventListener('canplaythrough', resolve, { once: true }));
        }),
      );
    }, clip);
    const ways = Array.from({ length: SWIPES }, (_, swipe) => (swipe % 2 ? 'previous' : 'next'));
    const plain = await timeSwipes(bare, ways);
    return `${(app / plain).toFixed(2)} × (${app.toFixed(0)} ms and ${plain.toFixed(0)} ms)`;
  });

const longWay = () =>
  withFeed(async ({ page, next, previous }) => {
    const session = await page.context().newCDPSession(page);
    async function remains() {
      await rest(1500);
      await session.send('HeapProfiler.collectGarbage');
      const { usedSize } = await session.send('Runtime.getHeapUsage');
      const { result } = await session.send('Runtime.evaluate', { expression: 'HTMLVideoElement.prototype' });
      const { objects } = await session.send('Runtime.queryObjects', { prototypeObjectId: result.objectId });
      const { result: players } = await session.send('Runtime.callFunctionOn', {
        objectId: objects.objectId,
        functionDeclaration: 'function () { return this.filter((video) => video.src).length }',
        returnByValue: true,
      });
      await session.send('Runtime.releaseObject', { objectId: objects.objectId });
      return { players: players.value, memory: usedSize };
    }
    async function swipe(times, move) {
      for (let swipe = 0; swipe < times; swipe += 1) {
        await move();
        await rest(200);
      }
    }
    await swipe(FIRST_SWIPES, next);
    const before = await remains();
    for (let swipes = FIRST_SWIPES; swipes < MANY_SWIPES; swipes += 2 * LAP) {
      await swipe(LAP, next);
      await swipe(LAP, previous);
    }
    const after = await remains();
    return `${before.players} players and then ${after.players}, ${(after.memory / before.memory).toFixed(2)} × the memory`;
  }, NOTHING_COMPILED);

export const feed = [
  {
    what: 'A swipe to the next video until its first moving frame',
    against: 'a bare page whose next video is loaded, and plays where the list stops',
    budget: '1.5 ×',
    measure: swipeToFrame,
  },
  {
    what: `${MANY_SWIPES} swipes through the feed`,
    against: `what there is after ${FIRST_SWIPES}`,
    budget: 'the same players, 1.1 ×',
    measure: longWay,
  },
];
