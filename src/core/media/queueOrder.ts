import type { AudioEngineSnapshot } from './types';

type Place = Pick<AudioEngineSnapshot, 'index' | 'repeat' | 'shuffle'> & { length: number };

/** Null at the end of the queue. `random` lies in [0, 1); a shuffled queue never plays a track twice in a row. */
export function nextIndex({ index, length, repeat, shuffle }: Place, random: number): number | null {
  if (repeat === 'one') return index;
  if (shuffle) return length === 1 ? 0 : (index + 1 + Math.floor(random * (length - 1))) % length;
  if (index + 1 < length) return index + 1;
  return repeat === 'all' ? 0 : null;
}

export function previousIndex({ index, length, repeat }: Place): number {
  if (index > 0) return index - 1;
  return repeat === 'all' ? length - 1 : 0;
}
