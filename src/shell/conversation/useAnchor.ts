import { useRef } from 'react';
import type { View } from 'react-native';

/** Where something stands in the window, for what opens beside it. */
export interface AnchorRect {
  x: number;
  y: number;
  width: number;
  height: number;
  /** Says where it stands by now: the window may have another size. */
  measure?: (report: (anchor: AnchorRect) => void) => void;
}

/** Give `ref` to a view: `measure` says where it is. */
export function useAnchor() {
  const ref = useRef<View>(null);
  const measure = (report: (anchor: AnchorRect) => void) =>
    ref.current?.measureInWindow((x, y, width, height) => report({ x, y, width, height, measure }));
  return { ref, measure };
}
