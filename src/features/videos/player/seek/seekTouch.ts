import type { ContentRotation } from '../rotation/gravityRotation';

interface Point {
  x: number;
  y: number;
}

/** Converts a touch to the coordinates of the view. On phones, it already has them, even if the view is rotated. */
export function touchInView(
  touch: Point,
  _size: { width: number; height: number },
  _rotation?: ContentRotation,
): Point {
  'worklet';
  return touch;
}
