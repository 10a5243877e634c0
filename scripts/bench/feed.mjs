// Measures how soon the next video of the feed plays after a swipe, and how much memory many swipes leave in use.
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { tsImport } from 'tsx/esm/api';
import { chromiumOptions, PHONE } from '../browser.mjs';
import { buildWeb, root, webBuild } from '../prepare.mjs';
import { median } from './median.mjs';

const ROUNDS = 4;
/** In each round. The first swipe is a warm-up. */
const SWIPES = 6;
const FIRST_SWIPES = 10;
const MANY_SWIPES = 200;
/** This many videos forward, and back again. */
const LAP = 19;

/** Code that the browser compiles at run time would count as memory of the app. */
const WITHOUT_JIT = '--js-flags=--jitless';

/** A series of 45 free videos, opened at the latest one. */
const SERIES = '/videos?requestId=bench&playlistId=6&archiveId=645';

/** A page for each video, all of them loaded. The script plays the video that is mostly visible. */
const barePage = (pageHeight) => `<meta name="viewport" content="width=device-width">
<style>
  body { margin: 0 }
  #list { height: ${pageHeight}px; overflow-y: auto; scroll-snap-type: y mandatory }
  video { display: block; width: 100%; height: 100%; scroll-snap-align: start; scroll-snap-stop: always }
</style>
<div id="list">${'<video playsinline preload="auto"></video>'.repeat(SWIPES + 1)}</div>
<script>
  const inView = new IntersectionObserver(
    (changes) => changes.forEach(({ target, intersectionRatio }) =>
      intersectionRatio >= 0.6 ? target.play() : target.pause()),
    { root: list, threshold: 0.6 },
  );
  async function load(clip) {
    const address = URL.createObjectURL(await (await fetch(clip)).blob());
    const videos = [...document.querySelectorAll('video')];
    await Promise.all(videos.map((video) => new Promise((loaded) => {
      video.oncanplaythrough = loaded;
      video.src = address;
    })));
    videos.forEach((video) => inView.observe(video));
  }
</script>`;

/** Resolves with the milliseconds from lifting the finger to the first new frame of another video. */
function timeUntilNextVideo() {
  const videos = () => [...document.querySelectorAll('video')];
  const current = videos().find((video) => !video.paused);
  let liftedAt = Number.NaN;
  document.addEventListener('touchend', () => (liftedAt = performance.now()), { capture: true, once: true });
  return new Promise((resolve) => {
    document.addEventListener(
      'play',
      ({ target: video }) => {
        if (video === current) return;
        const start = video.currentTime;
        const onFrame = (_now, { mediaTime }) => {
          if (mediaTime > start) resolve(performance.now() - liftedAt);
          else video.requestVideoFrameCallback(onFrame);
        };
        video.requestVideoFrameCallback(onFrame);
      },
      true,
    );
  });
}

/** The index of the current page of the feed, and the height of a page. */
function feedPosition() {
  const { scrollTop, clientHeight } = document.querySelector('[data-testid="video-feed-list"]');
  return { index: Math.round(scrollTop / clientHeight), pageHeight: clientHeight };
}

const pause = (ms) => new Promise((resolve) => setTimeout(resolve, ms));

async function withBrowser(measure, ...flags) {
  buildWeb();
  const { startBackend } = await tsImport('../../local-backend/server.ts', import.meta.url);
  const { createTouch } = await tsImport('../../journeys/support/touch.ts', import.meta.url);
  const backend = await startBackend({ app: { directory: webBuild } });
  const options = chromiumOptions();
  const browser = await chromium.launch({ ...options, args: [...options.args, ...flags] });
  try {
    const context = await browser.newContext(PHONE);
    /** Do not use Playwright's locators on these pages: they make scrolling less smooth. */
    const open = async (url) => {
      const page = await context.newPage();
      await page.goto(url);
      const touch = await createTouch(page);
      const [high, low] = [300, 600].map((y) => ({ x: 195, y }));
      return { page, next: () => touch.swipe(low, high, 160), previous: () => touch.swipe(high, low, 160) };
    };
    const openFeed = async () => {
      const feed = await open(new URL(SERIES, backend.url).href);
      await feed.page.evaluate(async () => {
        const isReady = ({ readyState }) => readyState === HTMLMediaElement.HAVE_ENOUGH_DATA;
        while ([...document.querySelectorAll('video')].filter(isReady).length < 2) {
          await new Promise(requestAnimationFrame);
        }
      });
      return feed;
    };
    return await measure({ open, openFeed });
  } finally {
    await browser.close();
    await backend.stop();
  }
}

async function timeSwipes({ page, next }) {
  const waits = [];
  for (let swipe = 0; swipe < SWIPES; swipe += 1) {
    await pause(800);
    const moves = page.evaluate(timeUntilNextVideo);
    await next();
    waits.push(await moves);
  }
  await page.close();
  return waits.slice(1);
}

const swipeToFrame = () =>
  withBrowser(async ({ open, openFeed }) => {
    const clip = readFileSync(join(root, 'local-backend/media/blossom.mp4')).toString('base64');
    const times = { app: [], bare: [] };
    for (let round = 0; round < ROUNDS; round += 1) {
      const feed = await openFeed();
      const { pageHeight } = await feed.page.evaluate(feedPosition);
      times.app.push(...(await timeSwipes(feed)));

      const bare = await open('about:blank');
      await bare.page.setContent(barePage(pageHeight));
      await bare.page.evaluate((clip) => window.load(clip), `data:video/mp4;base64,${clip}`);
      times.bare.push(...(await timeSwipes(bare)));
    }
    const [app, bare] = [median(times.app), median(times.bare)];
    return `${(app / bare).toFixed(2)} × (${app.toFixed(0)} ms and ${bare.toFixed(0)} ms)`;
  });

const manySwipes = () =>
  withBrowser(async ({ openFeed }) => {
    const { page, next, previous } = await openFeed();
    const session = await page.context().newCDPSession(page);
    async function measureMemory() {
      await session.send('HeapProfiler.collectGarbage');
      const { usedSize } = await session.send('Runtime.getHeapUsage');
      const { result } = await session.send('Runtime.evaluate', { expression: 'HTMLVideoElement.prototype' });
      const { objects } = await session.send('Runtime.queryObjects', { prototypeObjectId: result.objectId });
      const { result: players } = await session.send('Runtime.callFunctionOn', {
        objectId: objects.objectId,
        // React keeps a reference to the last removed player, which no longer has a video.
        functionDeclaration: 'function () { return this.filter((player) => player.networkState > 0).length }',
        returnByValue: true,
      });
      await session.send('Runtime.releaseObject', { objectId: objects.objectId });
      const { nodes } = await session.send('Memory.getDOMCounters');
      return { players: players.value, memory: usedSize, nodes };
    }
    async function swipe(times, move) {
      const start = await page.evaluate(feedPosition);
      for (let swipe = 0; swipe < times; swipe += 1) {
        await move();
        await pause(200);
      }
      await pause(1500);
      const end = await page.evaluate(feedPosition);
      if (Math.abs(end.index - start.index) !== times)
        throw new Error('Not every swipe has reached another video.');
    }
    await swipe(FIRST_SWIPES, next);
    const before = await measureMemory();
    for (let swipes = FIRST_SWIPES; swipes < MANY_SWIPES; swipes += 2 * LAP) {
      await swipe(LAP, next);
      await swipe(LAP, previous);
    }
    const after = await measureMemory();
    const times = (what) => (after[what] / before[what]).toFixed(2);
    return `${before.players} players and then ${after.players}, ${times('memory')} × the memory, ${times('nodes')} × the nodes`;
  }, WITHOUT_JIT);

export const feed = [
  {
    what: 'A swipe to the next video until its first moving frame',
    against: 'a bare page whose next video is loaded, and plays once it is mostly in view',
    budget: '1.5 ×',
    measure: swipeToFrame,
  },
  {
    what: `${MANY_SWIPES} swipes through the feed`,
    against: `the state after ${FIRST_SWIPES}`,
    budget: 'the same players, 1.1 ×',
    measure: manySwipes,
  },
];
