import type { Touch } from './lastTouch';

let beganAt = 0;
let last: Touch | null = null;

const first = { capture: true, passive: true };
document.addEventListener('pointerdown', () => (beganAt = performance.now()), first);
// Browsers decide at the end of a touch what was pressed, so this is the position that counts.
document.addEventListener(
  'pointerup',
  ({ clientX, clientY }) => {
    last = { x: clientX, y: clientY, at: beganAt };
  },
  first,
);

export const lastTouch = (): Touch | null => last;
