import { useLayoutEffect, useRef } from 'react';
import type { PressableProps } from 'react-native';
import { recordPress } from '@/core/lastPress';
import { ignoreNextTapHere, isSameSpot, SECOND_TAP_MS } from './ignoredTaps';
import { lastTouch } from './lastTouch';

/** A button that changes later than this after its press was changed by something else. */
const CHANGED_BY_PRESS_MS = 250;

/** Whether the control is a switch or an option. A second quick tap on a switch is intentional: it switches back. */
const hasStates = ({ accessibilityState: state, ...control }: PressableProps): boolean =>
  (state?.checked ?? state?.selected ?? control['aria-checked'] ?? control['aria-selected']) !== undefined;

/**
 * A press may remove its button, or turn it into another one, such as "delete" into "yes, delete". The second tap of a
 * double tap must not press what is there then. Nor must it open a link twice.
 */
export function useGuardedPress({ onPress, ...control }: PressableProps): PressableProps['onPress'] {
  const { accessibilityLabel, accessibilityRole, disabled, 'aria-expanded': isOpen } = control;
  const meaning = [accessibilityLabel, disabled, isOpen].join();
  const last = useRef({ meaning, at: Number.NEGATIVE_INFINITY, spot: lastTouch() });
  const isRecent = (withinMs = SECOND_TAP_MS) => performance.now() - last.current.at < withinMs;
  // A layout effect, so that the guards are ready before the next tap.
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs when the button changes or is removed
  useLayoutEffect(
    () => () => {
      if (isRecent(CHANGED_BY_PRESS_MS)) ignoreNextTapHere();
    },
    [meaning],
  );
  return (
    onPress &&
    ((event) => {
      const spot = lastTouch();
      // A mouse can click again before the guard is rendered.
      if (isRecent() && last.current.meaning !== meaning && isSameSpot(spot, last.current.spot)) return;
      if (!hasStates(control)) last.current = { meaning, at: performance.now(), spot };
      if (accessibilityRole === 'link') ignoreNextTapHere();
      recordPress();
      onPress(event);
    })
  );
}
