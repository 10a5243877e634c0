import type { Touch } from './lastTouch';

let beganAt = 0;
let last: Touch | null = null;

const first = { capture: true, passive: true };
document.addEventListener('pointerdown', () => (beganAt = Date.now()), first);
// A browser asks only now what has been pressed: what came up under the finger meanwhile would take it.
document.addEventListener(
  'pointerup',
  ({ clientX, clientY }) => {
    last = { x: clientX, y: clientY, at: beganAt };
  },
  first,
);

export const lastTouch = (): Touch | null => last;
