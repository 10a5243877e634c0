import { createAudioEngine } from '@/core/media/audioEngine';
import type { AudioPlayerStatus } from '@/core/media/types';
import { createSleepTimer } from './createSleepTimer';
import { formatSleepTimer } from './sleepTimer';

const MINUTE = 60_000;

/** The real audio engine with a fake player that records its calls. */
async function setUp() {
  const calls: string[] = [];
  let report = (_: Partial<AudioPlayerStatus>) => {};
  let returnToApp = () => {};
  const engine = createAudioEngine({
    backgroundGate: () => true,
    backend: {
      setAudioMode: async () => {},
      createPlayer: () => ({
        play: () => calls.push('play'),
        continuePlaying() {},
        pause: () => calls.push('pause'),
        stayPaused() {},
        setVolume: (volume) => calls.push(String(volume)),
        seekTo: async () => {},
        replace() {},
        remove() {},
        setActiveForLockScreen() {},
        updateLockScreenMetadata() {},
        addListener(_, listener) {
          report = (status) =>
            listener({
              currentTime: 1,
              duration: 600,
              playing: true,
              paused: false,
              didJustFinish: false,
              ...status,
            });
          return { remove() {} };
        },
      }),
    },
  });
  const track = { title: '', subtitle: null, uri: '', artworkUrl: null, durationSec: 600 };
  await engine.playQueue([
    { ...track, id: 'a' },
    { ...track, id: 'b' },
  ]);
  calls.length = 0;
  const timer = createSleepTimer({
    audio: () => engine,
    onForeground(listener) {
      returnToApp = listener;
      return () => {
        returnToApp = () => {};
      };
    },
  });
  return {
    ...timer,
    engine,
    calls,
    countdown: () => formatSleepTimer(timer.store.getState().timer),
    returnToApp: () => returnToApp(),
    async reportProgressAfter(ms: number, status: Partial<AudioPlayerStatus> = {}) {
      jest.advanceTimersByTime(ms);
      report(status);
      await Promise.resolve();
    },
  };
}

beforeEach(() => jest.useFakeTimers());
afterEach(() => {
  jest.restoreAllMocks();
  jest.useRealTimers();
});

test('counts down, fades out over two seconds, pauses, and then restores the volume', async () => {
  const { store, registerSink, registerMetadataSink, engine, calls, countdown } = await setUp();
  registerMetadataSink((endsAt) => calls.push(`ends ${endsAt && endsAt - Date.now()}`));
  registerSink(() => {
    throw new Error('a broken player');
  });
  registerSink(() => calls.push('video stops'));

  expect(store.getState().arm(' 01 ')).toBe('armed');
  expect(countdown()).toBe('1:00');
  jest.advanceTimersByTime(MINUTE - 1000);
  expect(countdown()).toBe('0:01');
  expect(calls).toEqual(['ends null', 'ends 60000']);

  jest.advanceTimersByTime(1000);
  expect(countdown()).toBeNull();
  expect(store.getState().fading).toBe(true);
  jest.advanceTimersByTime(1999);
  expect(engine.getSnapshot().status).toBe('playing');
  jest.advanceTimersByTime(1);
  expect(calls.slice(2).join(' ')).toBe(
    'ends null video stops 1 0.875 0.75 0.625 0.5 0.375 0.25 0.125 pause 1',
  );
  expect(engine.getSnapshot().status).toBe('paused');
  expect(store.getState().fading).toBe(false);
});

test('stops on time while the screen is off, when only the player reports its progress', async () => {
  jest.spyOn(global, 'setInterval').mockReturnValue(0 as never);
  const { store, engine, calls, reportProgressAfter } = await setUp();
  store.getState().arm(30);
  await reportProgressAfter(30 * MINUTE - 500);
  expect(calls).toEqual([]);
  for (let halfSecond = 0; halfSecond < 5; halfSecond += 1) await reportProgressAfter(500);
  expect(calls).toEqual(['1', '0.75', '0.5', '0.25', 'pause', '1']);
  expect(engine.getSnapshot().status).toBe('paused');
});

test('ends when the user returns, if the timer and the player were both stopped', async () => {
  jest.spyOn(global, 'setInterval').mockReturnValue(0 as never);
  const { store, returnToApp } = await setUp();
  store.getState().arm(1);
  jest.advanceTimersByTime(5 * MINUTE);
  returnToApp();
  expect(store.getState()).toMatchObject({ fading: true, timer: { endsAt: null, firedAt: Date.now() } });
});

test.each([
  ['stops after a call that ended ten minutes after the deadline', 40, 'paused'],
  ['plays on if the user starts it in the morning', 8 * 60, 'playing'],
])('music that was paused before the deadline %s', async (_name, minutes, status) => {
  jest.spyOn(global, 'setInterval').mockReturnValue(0 as never);
  const { store, engine, reportProgressAfter } = await setUp();
  store.getState().arm(30);
  await reportProgressAfter(10 * MINUTE, { playing: false, paused: true });
  await reportProgressAfter((minutes - 10) * MINUTE);
  for (let halfSecond = 0; halfSecond < 5; halfSecond += 1) await reportProgressAfter(500);
  expect(engine.getSnapshot().status).toBe(status);
  expect(store.getState().timer.endsAt).toBeNull();
});

test('music that the user starts just after the app has found the deadline passed is not paused', async () => {
  const { store, engine, returnToApp } = await setUp();
  store.getState().arm(30);
  await engine.pause();
  jest.setSystemTime(Date.now() + 45 * MINUTE);
  returnToApp();
  await engine.play();
  jest.advanceTimersByTime(3000);
  expect(engine.getSnapshot().status).toBe('playing');
});

test.each<[string, boolean, number, string | null]>([
  ['set forward while music plays', true, 60, '29:59'],
  ['set back while music plays', true, -60, '29:59'],
  ['set back while nothing plays', false, -60, '29:59'],
  ['ahead because the phone has slept', false, 60, null],
])('a clock that is %s', async (_name, isPlaying, minutes, left) => {
  const { store, engine, countdown } = await setUp();
  if (!isPlaying) engine.pause();
  store.getState().arm(30);
  // The monotonic clock does not change with the phone's clock.
  const monotonic = performance.now();
  jest.spyOn(performance, 'now').mockImplementation(() => monotonic + 1000);
  jest.setSystemTime(Date.now() + minutes * MINUTE);
  jest.advanceTimersByTime(1000);
  expect(countdown()).toBe(left);
});

test.each(['cancel', 'arm'] as const)('%s during the fade-out restores the volume', async (action) => {
  const { store, engine, calls } = await setUp();
  store.getState().arm(1);
  jest.advanceTimersByTime(MINUTE + 1000);
  expect(calls.at(-1)).toBe('0.5');
  store.getState()[action](15);
  expect(store.getState().fading).toBe(false);
  jest.advanceTimersByTime(5000);
  expect(calls.at(-1)).toBe('1');
  expect(engine.getSnapshot().status).toBe('playing');
});

test('an invalid duration does not change the running timer, and a valid one replaces it', async () => {
  const { store, countdown } = await setUp();
  const { arm } = store.getState();
  arm(480);
  for (const refused of [0, 481, 2.5, Number.NaN, '', '00045', '1e1', null]) {
    expect(arm(refused)).toBe('invalid-duration');
  }
  jest.advanceTimersByTime(1000);
  expect(countdown()).toBe('479:59');
  arm(15);
  expect(countdown()).toBe('15:00');
});
