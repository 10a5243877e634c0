import type { GestureResponderEvent } from 'react-native';

export interface Spot {
  x: number;
  y: number;
}

export interface Touch extends Spot {
  /** From `performance.now()`: the user or the network may set the phone's clock back. */
  at: number;
}

let last: Touch | null = null;

/** The position and time of the last touch in the window. */
export const lastTouch = (): Touch | null => last;

/** For the view around the whole app, including its windows: records every touch without taking it. */
export const touchRecorder = {
  onStartShouldSetResponderCapture({ nativeEvent: { pageX, pageY } }: GestureResponderEvent) {
    last = { x: pageX, y: pageY, at: performance.now() };
    return false;
  },
};
