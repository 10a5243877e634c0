import { createStore, useStore } from 'zustand';
import type { Spot } from './lastTouch';

/** Whoever taps twice has done so by then. Who works through a list comes back to the same place hardly later. */
export const SECOND_TAP_MS = 300;
/** And no further away. */
export const SPOT_RADIUS = 20;

export const isSameSpot = (one: Spot | null, other: Spot | null): boolean =>
  !!one && !!other && Math.max(Math.abs(one.x - other.x), Math.abs(one.y - other.y)) < SPOT_RADIUS;

const covers = createStore(() => ({ count: 0 }));

/** Something else stands where the last press was: all guards that are there take a second tap. */
export const ignoreNextTapHere = (): void => covers.setState(({ count }) => ({ count: count + 1 }));

/** How often that was. */
export const useCovers = (): number => useStore(covers, ({ count }) => count);
