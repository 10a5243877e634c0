import type { touchInView as touchInPhoneView } from './seekTouch';

/** Browsers measure from the top left corner that is visible on the screen, even if the view is rotated. */
export const touchInView: typeof touchInPhoneView = ({ x, y }, { width, height }, rotation) => {
  if (!rotation || rotation === 'none') return { x, y };
  return rotation === 'clockwise' ? { x: y, y: height - x } : { x: width - y, y: x };
};
