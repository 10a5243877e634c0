import type { PressableProps } from 'react-native';
import { afterFrame } from './afterFrame';

let waiting: (() => void) | null = null;

function goOn(): void {
  const act = waiting;
  waiting = null;
  act?.();
}

// Finishes the previous press before the next touch, which may hit something that it changes.
document.addEventListener('pointerdown', goOn, { capture: true });

// Browsers repeat Enter while it is held. After "delete", that would also press "yes, delete".
document.addEventListener(
  'keydown',
  (event) => {
    const isHeld = event.repeat && event.key === 'Enter';
    if (isHeld && (event.target as Element).closest('button, a')) event.preventDefault();
  },
  { capture: true },
);

let clicks = 1;

/** Whether the last press came from a key or a screen reader, and not from a finger or a mouse. */
export const wasPressedByKey = (): boolean => clicks === 0;

/**
 * A browser draws nothing while JavaScript runs. So the frame with the pressed look is drawn first, and then the press
 * is handled.
 */
export const answerFirst = (onPress: PressableProps['onPress']): PressableProps['onPress'] =>
  onPress &&
  ((event) => {
    // For tabs and links, a key press comes as the browser's own event, without React Native's wrapper.
    clicks = ((event.nativeEvent ?? event) as unknown as UIEvent).detail;
    goOn();
    waiting = () => onPress(event);
    afterFrame(goOn);
  });

/** Keeps the pressed look until the result of the press has been drawn, as phones do. */
export const HELD_LOOK = { delayPressOut: 130 };
