import type { AudioEngineSnapshot } from './types';

interface QueuePosition extends Pick<AudioEngineSnapshot, 'index' | 'repeat' | 'shuffle'> {
  length: number;
  /** The first track of the round. Without repeat, the music ends before this track would play again. */
  first: number;
  isSkipped(index: number): boolean;
}

/** Returns the next track that is not skipped, and null at the end of the round. `random` is at least 0 and below 1. */
export function nextIndex(position: QueuePosition, random: number): number | null {
  const { index, length, repeat, shuffle, first, isSkipped } = position;
  if (repeat === 'one' && !isSkipped(index)) return index;
  const others = Array.from({ length: length - 1 }, (_, step) => (index + 1 + step) % length);
  const isEndless = shuffle || repeat !== 'none';
  const left = isEndless ? others : others.slice(0, (first - index - 1 + length) % length);
  const candidates = left.filter((other) => !isSkipped(other));
  const next = candidates[shuffle ? Math.floor(random * candidates.length) : 0];
  // A single track in an endless round is repeated.
  return next ?? (isEndless && !isSkipped(index) ? index : null);
}

/** Returns the previous track in the order of the queue, and the current one if it is the first of the round. */
export function previousIndex({ index, length, repeat, first, isSkipped }: QueuePosition): number {
  const played = repeat === 'all' ? length - 1 : (index - first + length) % length;
  const others = Array.from({ length: played }, (_, step) => (index - 1 - step + length) % length);
  return others.find((other) => !isSkipped(other)) ?? index;
}
