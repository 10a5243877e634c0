// Measures how soon a cheap phone reacts to a press, compared with a minimal page that shows a list after a press.
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { tsImport } from 'tsx/esm/api';
import { chromiumOptions, PHONE } from '../browser.mjs';
import { buildWeb, webBuild } from '../prepare.mjs';
import { buildBareApp } from './bareApp.mjs';
import { median } from './median.mjs';

const ROUNDS = 5;
/** How many times slower the phone is than this machine. */
const SLOWNESS = 4;
const TOUCH_MS = 60;
/** Long enough for a page to finish loading, or to finish its work after a press. */
const REST_MS = 1500;

const LIST_SCREEN = `import { useState } from 'react';
import { FlatList, Pressable, Text, View } from 'react-native';
const rows = Array.from({ length: 20 }, (_, index) => 'Row ' + index);
export default function Page() {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <View style={{ flex: 1 }}>
      <Pressable role="button" aria-label="open" onPress={() => setIsOpen(!isOpen)}>
        <Text>Open</Text>
      </Pressable>
      {isOpen && <FlatList data={rows} initialNumToRender={20} renderItem={({ item }) => <Text>{item}</Text>} />}
    </View>
  );
}`;

const tab = (name) => `[role="tab"][aria-label^="${name}"]`;
const named = (name) => `[aria-label^="${name}"]`;

const BARE = { what: 'bare', at: '/', press: named('open'), back: named('open') };
/** For each press: the address of the page, the element, and the element that leads back. */
const PRESSES = [
  { what: '视频', at: '/me', press: tab('视频'), back: tab('设置') },
  { what: '消息', at: '/videos', press: tab('消息'), back: tab('视频') },
  { what: '内容', at: '/videos', press: tab('内容'), back: tab('视频') },
  { what: '静澜', at: '/videos', press: tab('静澜'), back: tab('视频') },
  { what: '设置', at: '/videos', press: tab('设置'), back: tab('视频') },
  { what: 'the next collection', at: '/videos', press: named('下一个合集'), back: named('上一个合集') },
  { what: '选集', at: '/videos', press: named('打开本合集选集'), back: named('关闭选集') },
  { what: '评论', at: '/videos', press: named('评论，'), back: named('关闭评论') },
  { what: 'a conversation', at: '/messages', press: named('私信，苏晴'), back: named('返回') },
  { what: 'a transcript', at: '/contents', press: named('冬至'), back: named('返回') },
  {
    what: '阅读模式',
    at: '/contents/archive/kettle-7m30',
    press: named('阅读模式'),
    back: named('退出阅读模式'),
  },
  { what: '个人资料', at: '/me', press: named('个人资料'), back: named('返回') },
];

/** Runs before the app's scripts: records the time from each touch to the next frame. */
function recordPresses() {
  window.durations = [];
  new PerformanceObserver((list) => {
    for (const { interactionId, duration } of list.getEntries()) {
      if (interactionId) window.durations.push(duration);
    }
  }).observe({ type: 'event', durationThreshold: 16 });
}

/**
 * Returns where to press the visible element: in its middle, or near its top if it is large, because a sheet may cover
 * the rest. Null while there is none.
 */
function positionOf(selector) {
  for (const element of [...document.querySelectorAll(selector)].reverse()) {
    const box = element.getBoundingClientRect();
    const x = box.x + box.width / 2;
    const y = box.y + Math.min(box.height / 2, 80);
    const isInWindow = x > 0 && x < innerWidth && y > 0 && y < innerHeight;
    if (isInWindow && element.checkVisibility({ visibilityProperty: true })) return { x, y };
  }
  return null;
}

const pause = (ms) => new Promise((next) => setTimeout(next, ms));

/** The milliseconds from the touch to the next frame. The browser reports them in steps of 8, starting at 16. */
async function press(page, session, selector) {
  const found = await page.waitForFunction(positionOf, selector);
  const touchPoints = [await found.jsonValue()];
  await page.evaluate(() => {
    window.durations = [];
  });
  await session.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints });
  await pause(TOUCH_MS);
  await session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await pause(REST_MS);
  return Math.max(16, ...(await page.evaluate(() => window.durations)));
}

async function pressOnFreshPage(context, { at, press: target, back }) {
  const page = await context.newPage();
  await page.addInitScript(recordPresses);
  const session = await context.newCDPSession(page);
  await page.goto(at);
  await page.waitForFunction(positionOf, target);
  await pause(REST_MS);
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWNESS });
  const first = await press(page, session, target);
  await press(page, session, back);
  const later = await press(page, session, target);
  await page.close();
  return { first, later };
}

async function measureAll() {
  buildWeb();
  const { startBackend } = await tsImport('../../local-backend/server.ts', import.meta.url);
  const { signIn } = await tsImport('../../journeys/support/signIn.ts', import.meta.url);
  const folder = mkdtempSync(join(tmpdir(), 'quillspire-bare-'));
  const bareBackend = await startBackend({ app: { directory: buildBareApp(folder, LIST_SCREEN) } });
  const backend = await startBackend({ app: { directory: webBuild } });
  const browser = await chromium.launch(chromiumOptions());
  try {
    const bare = await browser.newContext({ ...PHONE, baseURL: bareBackend.url });
    const app = await browser.newContext({ ...PHONE, baseURL: backend.url });
    const page = await app.newPage();
    await signIn(page, 'lin');
    await page.close();

    const measured = [BARE, ...PRESSES].map((each) => ({ ...each, first: [], later: [] }));
    for (let round = 0; round < ROUNDS; round += 1) {
      for (const each of measured) {
        const { first, later } = await pressOnFreshPage(each.what === BARE.what ? bare : app, each);
        each.first.push(first);
        each.later.push(later);
      }
    }
    return measured;
  } finally {
    await browser.close();
    await bareBackend.stop();
    await backend.stop();
    rmSync(folder, { recursive: true, force: true });
  }
}

let measured;
const compare = (which) => async () => {
  measured ??= measureAll();
  const [bare, ...presses] = (await measured).map((each) => ({ what: each.what, ms: median(each[which]) }));
  const slowestFirst = presses.toSorted((a, b) => b.ms - a.ms);
  const ratios = slowestFirst.map(({ what, ms }) => `${what} ${(ms / bare.ms).toFixed(2)}`);
  return `${ratios[0]} × (${slowestFirst[0].ms} ms and ${bare.ms} ms), ${ratios.slice(1).join(', ')}`;
};

export const presses = [
  {
    what: 'the first press on a tab, a button or a row',
    against: 'one that shows a list of 20 rows on a minimal page',
    budget: '2 ×',
    measure: compare('first'),
  },
  {
    what: 'later presses on them',
    against: 'a later one on the minimal page',
    budget: '1.5 ×',
    measure: compare('later'),
  },
];
