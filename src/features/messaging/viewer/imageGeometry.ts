// Called for every movement of a finger, on the UI thread as well as here.

export const MESSAGE_IMAGE_MIN_SCALE = 1;
export const MESSAGE_IMAGE_MAX_SCALE = 4;
export const MESSAGE_IMAGE_DOUBLE_TAP_SCALE = 2;
/** Where the swipe that closes begins, from the left edge. */
export const MESSAGE_IMAGE_DISMISS_EDGE = 32;
export const MESSAGE_IMAGE_DISMISS_DISTANCE = 72;
export const MESSAGE_IMAGE_DISMISS_VELOCITY = 700;
/** On wide screens the swipe grows with the width, up to this. */
const LONGEST_DISMISS = 120;
const DISMISS_SHARE = 0.24;
const LEAST_FLING = 24;
const STEEPEST_DISMISS = 0.8;

interface Size {
  width: number;
  height: number;
}

const isLength = (value: number): boolean => {
  'worklet';
  return Number.isFinite(value) && value > 0;
};

const within = (value: number, limit: number): number => {
  'worklet';
  return Number.isFinite(value) ? Math.min(Math.max(value, -limit), limit) : 0;
};

export function clampMessageImageScale(value: number): number {
  'worklet';
  if (!Number.isFinite(value)) return MESSAGE_IMAGE_MIN_SCALE;
  return Math.min(Math.max(value, MESSAGE_IMAGE_MIN_SCALE), MESSAGE_IMAGE_MAX_SCALE);
}

/** How far a magnified picture may be moved: half of what it has grown by. */
export function clampMessageImagePan(scale: number, pan: { x: number; y: number }, { width, height }: Size) {
  'worklet';
  const growth = clampMessageImageScale(scale) - 1;
  if (growth <= 0 || !isLength(width) || !isLength(height)) return { x: 0, y: 0 };
  return { x: within(pan.x, (width * growth) / 2), y: within(pan.y, (height * growth) / 2) };
}

export function messageImageDoubleTapTarget(scale: number): number {
  'worklet';
  return scale > MESSAGE_IMAGE_MIN_SCALE ? MESSAGE_IMAGE_MIN_SCALE : MESSAGE_IMAGE_DOUBLE_TAP_SCALE;
}

export interface EdgeSwipe {
  /** Where the finger came down, from the left edge. */
  startX: number;
  translationX: number;
  translationY: number;
  velocityX: number;
  viewportWidth: number;
  scale: number;
}

/** Whether the finger has drawn the picture away from the left edge, as one goes back from a page. */
export function shouldDismissMessageImageFromEdge(swipe: EdgeSwipe): boolean {
  'worklet';
  const { startX, translationX, translationY, velocityX, viewportWidth, scale } = swipe;
  const share = isLength(viewportWidth) ? DISMISS_SHARE * viewportWidth : 0;
  const distance = Math.min(Math.max(share, MESSAGE_IMAGE_DISMISS_DISTANCE), LONGEST_DISMISS);
  const isFlung = translationX >= LEAST_FLING && velocityX >= MESSAGE_IMAGE_DISMISS_VELOCITY;
  return (
    scale <= MESSAGE_IMAGE_MIN_SCALE &&
    startX >= 0 &&
    startX <= MESSAGE_IMAGE_DISMISS_EDGE &&
    Math.abs(translationY) <= STEEPEST_DISMISS * translationX &&
    (translationX >= distance || isFlung)
  );
}
