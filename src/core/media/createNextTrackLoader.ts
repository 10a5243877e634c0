import { onlineManager } from '@tanstack/react-query';
import type { MusicCache } from './musicCache';
import { nextIndex, previousIndex } from './queueOrder';
import type { AudioEngineSnapshot, QueueOptions } from './types';

type Queue = Pick<AudioEngineSnapshot, 'queue' | 'index' | 'repeat' | 'shuffle'>;

/** Chooses the next track and downloads it in advance. Offline, it prefers tracks that are on the device. */
export function createNextTrackLoader(getQueue: () => Queue, cache?: MusicCache) {
  let isSkipped: NonNullable<QueueOptions['isSkipped']> = () => false;
  /**
   * The track with which the current round began: the first of the queue, or with `wrapsAround` the one that the user
   * has started.
   */
  let firstOfRound = 0;
  /** The track with which the user has started the queue. */
  let startIndex = 0;
  /** The index of the next track. Null if the queue ends before it, undefined if it was not chosen yet. */
  let chosen: number | null | undefined;

  const isIndexSkipped = (index: number) => {
    const track = getQueue().queue[index];
    return track === undefined || isSkipped(track);
  };
  const isOnDevice = (index: number) => {
    const track = getQueue().queue[index];
    return track !== undefined && cache?.has(track) === true;
  };

  /** `isForced` means that the current track cannot play again, even if it should be repeated. */
  function currentPlace(isForced = false) {
    const { queue, index, repeat, shuffle } = getQueue();
    return {
      index,
      shuffle,
      repeat: isForced && repeat === 'one' ? ('all' as const) : repeat,
      length: queue.length,
      first: firstOfRound,
      isSkipped: isIndexSkipped,
    };
  }

  const nextOnDevice = (from: ReturnType<typeof currentPlace>) =>
    nextIndex({ ...from, isSkipped: (index) => isIndexSkipped(index) || !isOnDevice(index) }, Math.random());

  function choose(isForced = false): number | null {
    const from = currentPlace(isForced);
    const downloaded = onlineManager.isOnline() || from.repeat === 'one' ? null : nextOnDevice(from);
    return downloaded ?? nextIndex(from, Math.random());
  }

  return {
    begin(index: number, options: QueueOptions = {}): void {
      isSkipped = options.isSkipped ?? (() => false);
      startIndex = index;
      firstOfRound = options.wrapsAround ? index : 0;
      chosen = undefined;
    },

    /** Call it when the order has changed or another track plays. */
    reset(): void {
      chosen = undefined;
    },

    /** Returns the index of the track to start with, in a new queue or after the end of the queue. */
    first(): number {
      if (getQueue().index < 0) return startIndex;
      firstOfRound = 0;
      const first = getQueue().queue.findIndex((track) => !isSkipped(track));
      return Math.max(first, 0);
    },

    next(): number | null {
      if (chosen == null || isIndexSkipped(chosen)) return choose();
      return onlineManager.isOnline() || isOnDevice(chosen) ? chosen : choose();
    },

    afterFailure: (): number => choose(true) ?? getQueue().index,
    previous: (): number => previousIndex(currentPlace()),
    count: (): number => getQueue().queue.filter((track) => !isSkipped(track)).length,

    /** Whether another track can be played offline. */
    hasOtherOnDevice(): boolean {
      const next = nextOnDevice(currentPlace(true));
      return next !== null && next !== getQueue().index;
    },

    /** Chooses the next track and downloads it. */
    preload(): void {
      if (!cache || chosen === null || (chosen !== undefined && !isIndexSkipped(chosen))) return;
      chosen = choose();
      const { queue, index } = getQueue();
      const next = chosen === null ? undefined : queue[chosen];
      if (!next) return;
      const upcoming = [
        ...queue.slice(index, index + 1),
        next,
        ...queue.slice(index + 1),
        ...queue.slice(0, index),
      ];
      cache.download(next, upcoming);
    },
  };
}
