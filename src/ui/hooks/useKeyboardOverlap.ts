import { useContext, useEffect, useState } from 'react';
import { Dimensions } from 'react-native';
import { SafeAreaFrameContext } from 'react-native-safe-area-context';
import { watchKeyboardHeight } from './watchKeyboardHeight';

/** The layout is still changing when the keyboard event arrives, so measure again after this time. */
const SETTLE_MS = 180;

interface Measurable {
  measure?: (
    report: (x: number, y: number, width: number, height: number, pageX: number, pageY: number) => void,
  ) => void;
}

/** How much of a view that ends at `bottom` is covered by a keyboard whose upper edge is at `top`. */
export function keyboardOverlap(bottom: number, top: number): number {
  const overlap = bottom - top;
  return Number.isFinite(overlap) ? Math.max(0, overlap) : 0;
}

function watchKeyboard(report: (overlap: number) => void) {
  let view: Measurable | null = null;
  let windowHeight = Dimensions.get('screen').height;
  let keyboardHeight: number | null = null;
  let mounted = false;
  let settled: ReturnType<typeof setTimeout> | undefined;

  const remeasure = () => {
    if (keyboardHeight === null) return;
    view?.measure?.((_x, _y, _width, height, _pageX, pageY) => {
      if (mounted && keyboardHeight !== null)
        report(keyboardOverlap(pageY + height, windowHeight - keyboardHeight));
    });
  };

  const follow = (height: number | null) => {
    keyboardHeight = height;
    clearTimeout(settled);
    if (height === null) {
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
    fitWindow(height: number) {
      windowHeight = height;
      remeasure();
    },
    remeasure,
    start: () => {
      mounted = true;
      const stop = watchKeyboardHeight(follow);
      return () => {
        mounted = false;
        clearTimeout(settled);
        stop();
      };
    },
  };
}

/** Pass `attach` to a view as its ref: `overlap` is the height that the keyboard covers at its lower end. */
export function useKeyboardOverlap() {
  const [overlap, setOverlap] = useState(0);
  const [watch] = useState(() => watchKeyboard(setOverlap));
  useEffect(() => watch.start(), [watch]);
  // In a split screen or a floating window, the app is smaller than the screen.
  const windowHeight = useContext(SafeAreaFrameContext)?.height;
  useEffect(() => {
    if (windowHeight) watch.fitWindow(windowHeight);
  }, [watch, windowHeight]);
  return { attach: watch.attach, overlap, remeasure: watch.remeasure };
}
