import { useEffect, useState } from 'react';
import { watchKeyboardTop } from './watchKeyboardTop';

/** The layout around the keyboard still moves when the system says that it is shown. */
const SETTLE_MS = 180;

/** Where a view stands on the screen; what is measured in the window counts from below the status bar. */
interface Measurable {
  measure?: (
    report: (x: number, y: number, width: number, height: number, pageX: number, pageY: number) => void,
  ) => void;
}

/** How far a keyboard whose top edge is at `top` covers a view that ends at `bottom`. */
export function keyboardOverlap(bottom: number, top: number): number {
  const overlap = bottom - top;
  return Number.isFinite(overlap) ? Math.max(0, overlap) : 0;
}

function watchKeyboard(report: (overlap: number) => void) {
  let view: Measurable | null = null;
  let keyboardTop: number | null = null;
  let mounted = false;
  let settled: ReturnType<typeof setTimeout> | undefined;

  const remeasure = () => {
    if (keyboardTop === null) return;
    view?.measure?.((_x, _y, _width, height, _pageX, pageY) => {
      if (mounted && keyboardTop !== null) report(keyboardOverlap(pageY + height, keyboardTop));
    });
  };

  const follow = (top: number | null) => {
    keyboardTop = top;
    clearTimeout(settled);
    if (top === null) {
      report(0);
      return;
    }
    remeasure();
    settled = setTimeout(remeasure, SETTLE_MS);
  };

  return {
    attach: (next: Measurable | null) => {
      view = next;
    },
    remeasure,
    start: () => {
      mounted = true;
      const stop = watchKeyboardTop(follow);
      return () => {
        mounted = false;
        clearTimeout(settled);
        stop();
      };
    },
  };
}

/** Give `attach` to a view as its ref: `overlap` is how much of its lower end the keyboard covers. */
export function useKeyboardOverlap() {
  const [overlap, setOverlap] = useState(0);
  const [watch] = useState(() => watchKeyboard(setOverlap));
  useEffect(() => watch.start(), [watch]);
  return { attach: watch.attach, overlap, remeasure: watch.remeasure };
}
