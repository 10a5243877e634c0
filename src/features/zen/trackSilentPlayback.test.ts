/*
 * Drives trackSilentPlayback with a small store and fake timers, as one continuous story in which
 * each step builds on the time and state left by the one before.
 */
import { createStore } from 'zustand/vanilla';
import type { AudioEngineSnapshot } from '@/core/media/types';
import { trackSilentPlayback } from './trackSilentPlayback';

type Player = Pick<AudioEngineSnapshot, 'status' | 'positionSec'>;

test('playback counts as silent while the position does not advance, also during retries', () => {
  jest.useFakeTimers();
  const player = createStore<Player>(() => ({ status: 'paused', positionSec: 12 }));
  let isSilent = false;
  const getSnapshot = () => player.getState() as AudioEngineSnapshot;
  const end = trackSilentPlayback({ getSnapshot, subscribe: player.subscribe }, (now) => {
    isSilent = now;
  });
  const after = (ms: number, update: Partial<Player> = {}) => {
    player.setState(update);
    jest.advanceTimersByTime(ms);
    return isSilent;
  };

  expect(after(60_000)).toBe(false);
  expect(after(1_000, { status: 'playing' })).toBe(false);
  // The new position restarts the three seconds, so 2.5 s are still too few and the next 500 ms
  // complete them.
  expect(after(2_500, { positionSec: 12.5 })).toBe(false);
  expect(after(500)).toBe(true);
  // A change of status at the same position neither ends the silence nor restarts the wait; only a
  // new position or a stop does.
  expect(after(0, { status: 'loading' })).toBe(true);
  expect(after(0, { status: 'playing' })).toBe(true);
  expect(after(0, { positionSec: 13 })).toBe(false);
  expect(after(60_000, { status: 'paused' })).toBe(false);
  end();
});
