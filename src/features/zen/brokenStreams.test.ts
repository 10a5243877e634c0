/*
 * Runs takeUpBrokenStreams against a small zustand store that plays the part of the audio engine.
 * A test sets the store to an error at some position, and the subscription under test decides
 * whether play is called, which puts the store back to playing. Network state and media focus are
 * module-wide, so they are reset around each test, and fake timers control how long a silence
 * lasts.
 */
import { onlineManager } from '@tanstack/react-query';
import { createStore } from 'zustand/vanilla';
import { mediaFocus } from '@/core/media/mediaFocus';
import type { AudioEngine, AudioEngineSnapshot, ZenTrack } from '@/core/media/types';
import { LONGEST_SILENCE_MS, takeUpBrokenStreams } from './brokenStreams';

const track = { id: 'rain' } as ZenTrack;

/** An engine that plays when it is told to, until its stream breaks. */
function setUp() {
  const store = createStore<Partial<AudioEngineSnapshot>>()(() => ({
    status: 'playing',
    track,
    positionSec: 0,
    backgroundEnabled: true,
  }));
  const play = jest.fn(async () => store.setState({ status: 'playing' }));
  const audio = { getSnapshot: store.getState, subscribe: store.subscribe, play };
  let hasSlept = false;
  takeUpBrokenStreams(audio as unknown as AudioEngine, () => hasSlept);
  return {
    store,
    play,
    breakAt: (positionSec: number) => store.setState({ status: 'error', positionSec }),
    sleep() {
      hasSlept = true;
    },
  };
}

beforeEach(() => {
  jest.useFakeTimers();
  onlineManager.setOnline(true);
});
afterEach(() => {
  mediaFocus.release('video');
  jest.useRealTimers();
});

test('a broken stream is taken up at once, but only once at each place', () => {
  const { breakAt, play, store } = setUp();
  // The fake play sets its state before it first awaits, so the store is already playing again
  // when breakAt returns.
  breakAt(41);
  expect(store.getState().status).toBe('playing');
  // 41.4 is less than one second from 41, so this counts as the same place and play is not called
  // again.
  breakAt(41.4);
  expect(play).toHaveBeenCalledTimes(1);
  expect(store.getState().status).toBe('error');

  // Only a change from playing or loading to error is a break, so the store has to play before it
  // can break at 90.
  store.setState({ status: 'playing' });
  breakAt(90);
  expect(play).toHaveBeenCalledTimes(2);
});

type World = ReturnType<typeof setUp>;
// The first two cases sit on either side of the limit: exactly LONGEST_SILENCE_MS still resumes,
// one millisecond more does not.
test.each<[string, (world: World) => void, number]>([
  ['goes on when the network returns', () => jest.advanceTimersByTime(LONGEST_SILENCE_MS), 1],
  ['stays silent after a long silence', () => jest.advanceTimersByTime(LONGEST_SILENCE_MS + 1), 0],
  ['stays silent when the sleep timer has ended', ({ sleep }) => sleep(), 0],
  ['stays silent while a video plays', () => mediaFocus.request('video'), 0],
  ['stays silent when the listener has paused', ({ store }) => store.setState({ status: 'paused' }), 0],
])('without network it waits, and %s', (_, meanwhile, times) => {
  // The network has to be gone before the break, or the stream would be taken up at once.
  onlineManager.setOnline(false);
  const world = setUp();
  world.breakAt(41);
  expect(world.play).not.toHaveBeenCalled();
  meanwhile(world);
  onlineManager.setOnline(true);
  expect(world.play).toHaveBeenCalledTimes(times);
});
