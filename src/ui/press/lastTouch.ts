import type { GestureResponderEvent } from 'react-native';

export interface Spot {
  x: number;
  y: number;
}

export interface Touch extends Spot {
  at: number;
}

let last: Touch | null = null;

/** Where the window was touched last, and when. */
export const lastTouch = (): Touch | null => last;

/** For the view around the whole app, windows included: hears of every touch and takes none. */
export const hearsTouches = {
  onStartShouldSetResponderCapture({ nativeEvent: { pageX, pageY } }: GestureResponderEvent) {
    last = { x: pageX, y: pageY, at: Date.now() };
    return false;
  },
};
