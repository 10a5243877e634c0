import { onlineManager } from '@tanstack/react-query';
import type { MusicCache } from './musicCache';
import { nextIndex, previousIndex } from './queueOrder';
import type { AudioEngineSnapshot, QueueOptions } from './types';

type Queue = Pick<AudioEngineSnapshot, 'queue' | 'index' | 'repeat' | 'shuffle'>;

/**
 * Knows what comes up next, and has it on the device by then. Without a network, what is there goes before what is not.
 */
export function createNextTrackLoader(now: () => Queue, cache?: MusicCache) {
  let isSkipped: NonNullable<QueueOptions['isSkipped']> = () => false;
  let roundStart = 0;
  /** Null for the end of the round, undefined until it is drawn. */
  let drawn: number | null | undefined;

  const isLeftOut = (index: number) => {
    const track = now().queue[index];
    return track === undefined || isSkipped(track);
  };
  const isOnDevice = (index: number) => {
    const track = now().queue[index];
    return track !== undefined && cache?.has(track) === true;
  };

  /** `isForced` where the track that plays cannot go on, even if it is to be repeated. */
  function place(isForced = false) {
    const { queue, index, repeat, shuffle } = now();
    return {
      index,
      shuffle,
      repeat: isForced && repeat === 'one' ? ('all' as const) : repeat,
      length: queue.length,
      start: roundStart,
      isSkipped: isLeftOut,
    };
  }

  const nextOnDevice = (from: ReturnType<typeof place>) =>
    nextIndex({ ...from, isSkipped: (index) => isLeftOut(index) || !isOnDevice(index) }, Math.random());

  function draw(isForced = false): number | null {
    const from = place(isForced);
    const here = onlineManager.isOnline() || from.repeat === 'one' ? null : nextOnDevice(from);
    return here ?? nextIndex(from, Math.random());
  }

  return {
    begin(index: number, options: QueueOptions = {}): void {
      isSkipped = options.isSkipped ?? (() => false);
      roundStart = options.wrapsAround ? index : 0;
      drawn = undefined;
    },

    /** The order has changed, or another track plays. */
    forget(): void {
      drawn = undefined;
    },

    /** Where a queue begins that has run to its end. */
    restart(): number {
      roundStart = 0;
      const first = now().queue.findIndex((track) => !isSkipped(track));
      return Math.max(first, 0);
    },

    next(): number | null {
      if (drawn == null || isLeftOut(drawn)) return draw();
      return onlineManager.isOnline() || isOnDevice(drawn) ? drawn : draw();
    },

    afterFailure: (): number => draw(true) ?? now().index,
    previous: (): number => previousIndex(place()),
    /** How many tracks may come up. */
    count: (): number => now().queue.filter((track) => !isSkipped(track)).length,

    /** Whether something else plays without a network. */
    hasOtherOnDevice(): boolean {
      const next = nextOnDevice(place(true));
      return next !== null && next !== now().index;
    },

    /** Draws the next track and brings it to the device. */
    prepare(): void {
      if (!cache || drawn === null || (drawn !== undefined && !isLeftOut(drawn))) return;
      drawn = draw();
      const { queue, index } = now();
      const next = drawn === null ? undefined : queue[drawn];
      if (!next) return;
      const round = [
        ...queue.slice(index, index + 1),
        next,
        ...queue.slice(index + 1),
        ...queue.slice(0, index),
      ];
      cache.bring(next, round);
    },
  };
}
