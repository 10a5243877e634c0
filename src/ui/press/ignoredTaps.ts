import { createStore, useStore } from 'zustand';
import type { Spot } from './lastTouch';

/**
 * The second tap of a double tap comes within this time. It is short, because users who work through a list soon press
 * the same place again.
 */
export const SECOND_TAP_MS = 300;
/** The second tap is not further away than this. */
export const SPOT_RADIUS = 20;

export const isSameSpot = (one: Spot | null, other: Spot | null): boolean =>
  !!one && !!other && Math.max(Math.abs(one.x - other.x), Math.abs(one.y - other.y)) < SPOT_RADIUS;

const ignoredTaps = createStore(() => ({ count: 0 }));

/**
 * Call this when a press has put something else under the finger: all mounted guards then ignore a second tap there.
 */
export const ignoreNextTapHere = (): void => ignoredTaps.setState(({ count }) => ({ count: count + 1 }));

/** Changes with each call of `ignoreNextTapHere`. */
export const useIgnoredTapCount = (): number => useStore(ignoredTaps, ({ count }) => count);
