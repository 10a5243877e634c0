// These functions run for every movement of a finger, most of them on the UI thread.

export const MESSAGE_IMAGE_MIN_SCALE = 1;
export const MESSAGE_IMAGE_MAX_SCALE = 4;
export const MESSAGE_IMAGE_DOUBLE_TAP_SCALE = 2;
/** A swipe that closes the viewer starts within this distance from the left edge. */
export const MESSAGE_IMAGE_DISMISS_EDGE = 32;
export const MESSAGE_IMAGE_DISMISS_DISTANCE = 72;
export const MESSAGE_IMAGE_DISMISS_VELOCITY = 700;
/** On wider screens the swipe has to be longer, up to this distance. */
const MAX_DISMISS_DISTANCE = 120;
const DISMISS_SHARE = 0.24;
const MIN_FLING_DISTANCE = 24;
const MAX_DISMISS_SLOPE = 0.8;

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

/** The size at which the whole image fits into the viewport. An image of unknown size fills it. */
export function containedMessageImage(picture: Size | null, { width, height }: Size): Size {
  'worklet';
  if (!picture || !isLength(picture.width) || !isLength(picture.height)) return { width, height };
  const scale = Math.min(width / picture.width, height / picture.height);
  return { width: picture.width * scale, height: picture.height * scale };
}

/** The scale at which an image is as wide as the viewport. Long screenshots are narrow at first. */
const toFullWidth = (frame: Size, viewport: Size): number => {
  'worklet';
  return isLength(frame.width) && isLength(viewport.width) ? viewport.width / frame.width : 1;
};

/** Every image can be enlarged to at least twice the width of the viewport. */
export function messageImageMaxScale(frame: Size, viewport: Size): number {
  'worklet';
  return Math.max(MESSAGE_IMAGE_MAX_SCALE, 2 * toFullWidth(frame, viewport));
}

export function clampMessageImageScale(value: number, max: number = MESSAGE_IMAGE_MAX_SCALE): number {
  'worklet';
  if (!Number.isFinite(value)) return MESSAGE_IMAGE_MIN_SCALE;
  return Math.min(Math.max(value, MESSAGE_IMAGE_MIN_SCALE), max);
}

/** Limits how far an enlarged image can be moved: its edge does not leave the edge of the viewport. */
export function clampMessageImagePan(
  scale: number,
  pan: { x: number; y: number },
  viewport: Size,
  frame: Size = viewport,
) {
  'worklet';
  const { width, height } = viewport;
  const magnified = clampMessageImageScale(scale, messageImageMaxScale(frame, viewport));
  if (magnified <= 1 || !isLength(width) || !isLength(height)) return { x: 0, y: 0 };
  return {
    x: within(pan.x, Math.max(0, frame.width * magnified - width) / 2),
    y: within(pan.y, Math.max(0, frame.height * magnified - height) / 2),
  };
}

/** Narrow images are enlarged to the full width. */
export function messageImageDoubleTapTarget(scale: number, frame?: Size, viewport?: Size): number {
  'worklet';
  if (scale > MESSAGE_IMAGE_MIN_SCALE) return MESSAGE_IMAGE_MIN_SCALE;
  const wide = frame && viewport ? toFullWidth(frame, viewport) : 1;
  return Math.max(MESSAGE_IMAGE_DOUBLE_TAP_SCALE, wide);
}

export interface EdgeSwipe {
  /** Where the touch has started, measured from the left edge. */
  startX: number;
  translationX: number;
  translationY: number;
  velocityX: number;
  viewportWidth: number;
  scale: number;
}

/** Whether the user has swiped from the left edge to close the viewer. */
export function shouldDismissMessageImageFromEdge(swipe: EdgeSwipe): boolean {
  'worklet';
  const { startX, translationX, translationY, velocityX, viewportWidth, scale } = swipe;
  const share = isLength(viewportWidth) ? DISMISS_SHARE * viewportWidth : 0;
  const distance = Math.min(Math.max(share, MESSAGE_IMAGE_DISMISS_DISTANCE), MAX_DISMISS_DISTANCE);
  const isFlung = translationX >= MIN_FLING_DISTANCE && velocityX >= MESSAGE_IMAGE_DISMISS_VELOCITY;
  return (
    scale <= MESSAGE_IMAGE_MIN_SCALE &&
    startX >= 0 &&
    startX <= MESSAGE_IMAGE_DISMISS_EDGE &&
    Math.abs(translationY) <= MAX_DISMISS_SLOPE * translationX &&
    (translationX >= distance || isFlung)
  );
}
