import type { PressableProps } from 'react-native';
import { afterFrame } from './afterFrame';

let waiting: (() => void) | null = null;

function goOn(): void {
  const act = waiting;
  waiting = null;
  act?.();
}

// What is touched next finds the screen as this press leaves it.
document.addEventListener('pointerdown', goOn, { capture: true });

// Browsers repeat Enter while it is held, and "delete" would be followed by "yes, delete".
document.addEventListener(
  'keydown',
  (event) => {
    const isHeld = event.repeat && event.key === 'Enter';
    if (isHeld && (event.target as Element).closest('button, a')) event.preventDefault();
  },
  { capture: true },
);

let clicks = 1;

/** Whether a key or a screen reader has pressed last, and no finger or mouse. */
export const wasPressedByKey = (): boolean => clicks === 0;

/**
 * A browser draws nothing while the script runs: the frame that shows the pressed look comes before what the
 * press does.
 */
export const answerFirst = (onPress: PressableProps['onPress']): PressableProps['onPress'] =>
  onPress &&
  ((event) => {
    // For tabs and links, a key's own event comes without a wrapper.
    clicks = ((event.nativeEvent ?? event) as unknown as UIEvent).detail;
    goOn();
    waiting = () => onPress(event);
    afterFrame(goOn);
  });

/** Keeps the pressed look until what the press does has been drawn, as a phone does. */
export const HELD_LOOK = { delayPressOut: 130 };
