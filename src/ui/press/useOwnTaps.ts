import { useLayoutEffect, useRef } from 'react';
import type { PressableProps } from 'react-native';
import { ignoreNextTapHere, isSameSpot, SECOND_TAP_MS } from './ignoredTaps';
import { lastTouch } from './lastTouch';

/** What becomes of a button later than this has another reason than its press. */
const CHANGED_BY_PRESS_MS = 250;

/** A switch goes back with its second tap, and what has several states goes on. */
const hasStates = ({ accessibilityState: state, ...control }: PressableProps): boolean =>
  (state?.checked ?? state?.selected ?? control['aria-checked'] ?? control['aria-selected']) !== undefined;

/**
 * A press may turn its button into another one, as "delete" into "yes, delete", or take it away. A second quick tap is
 * not meant for what stands there then. Nor does it want to leave the app a second time.
 */
export function useOwnTaps({ onPress, ...control }: PressableProps): PressableProps['onPress'] {
  const { accessibilityLabel, accessibilityRole, disabled, 'aria-expanded': isOpen } = control;
  const meaning = [accessibilityLabel, disabled, isOpen].join();
  const last = useRef({ meaning, at: Number.NEGATIVE_INFINITY, spot: lastTouch() });
  const isFresh = (withinMs = SECOND_TAP_MS) => Date.now() - last.current.at < withinMs;
  // In the same moment in which it becomes another button.
  // biome-ignore lint/correctness/useExhaustiveDependencies: asked whenever it does
  useLayoutEffect(
    () => () => {
      if (isFresh(CHANGED_BY_PRESS_MS)) ignoreNextTapHere();
    },
    [meaning],
  );
  return (
    onPress &&
    ((event) => {
      const spot = lastTouch();
      // A mouse may be quicker than the cover.
      if (isFresh() && last.current.meaning !== meaning && isSameSpot(spot, last.current.spot)) return;
      if (!hasStates(control)) last.current = { meaning, at: Date.now(), spot };
      if (accessibilityRole === 'link') ignoreNextTapHere();
      onPress(event);
    })
  );
}
