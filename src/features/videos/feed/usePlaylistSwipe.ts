import { useRef } from 'react';
import type { GestureResponderEvent, ViewProps } from 'react-native';

/** The minimum length of a horizontal swipe, in points, and how many times longer than its vertical part it must be. */
const SWIPE_DISTANCE = 24;
const SWIPE_DOMINANCE = 2;

/** A swipe to the left opens the next playlist, and a swipe to the right the previous one. */
export function usePlaylistSwipe(
  enabled: boolean,
  onStep: (delta: 1 | -1) => void,
  onTouch: () => void,
): ViewProps {
  const start = useRef({ pageX: 0, pageY: 0 });
  const distanceOf = ({ nativeEvent: { pageX, pageY } }: GestureResponderEvent) => ({
    dx: pageX - start.current.pageX,
    dy: pageY - start.current.pageY,
  });
  return {
    onStartShouldSetResponderCapture({ nativeEvent: { pageX, pageY } }) {
      start.current = { pageX, pageY };
      onTouch();
      return false;
    },
    onMoveShouldSetResponder(event) {
      const { dx, dy } = distanceOf(event);
      return enabled && Math.abs(dx) > SWIPE_DISTANCE && Math.abs(dx) > SWIPE_DOMINANCE * Math.abs(dy);
    },
    onResponderRelease(event) {
      const { dx } = distanceOf(event);
      if (enabled && Math.abs(dx) >= SWIPE_DISTANCE) onStep(dx < 0 ? 1 : -1);
    },
  };
}
