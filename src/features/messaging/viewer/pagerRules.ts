import type { motion } from '@/ui/theme';
import { MESSAGE_IMAGE_DISMISS_EDGE, MESSAGE_IMAGE_MIN_SCALE } from './imageGeometry';

/** So far may a finger move in a tap, and so far it moves before a drag has a direction. */
export const MESSAGE_IMAGE_AXIS_LOCK_DELTA = 8;
export const MESSAGE_IMAGE_DOUBLE_TAP_WINDOW = 250;
export const MESSAGE_IMAGE_LONG_PRESS_MS = 500;
/** Of the width, for a drag that is let go at rest. */
export const MESSAGE_IMAGE_PAGE_COMMIT_RATIO = 0.25;
export const MESSAGE_IMAGE_PAGE_COMMIT_VELOCITY = 300;

export type DragAxis = 'none' | 'x' | 'y';

const known = (value: number): number => {
  'worklet';
  return Number.isFinite(value) ? value : 0;
};

/** The direction of a drag, which it keeps to its end. */
export function messageImageAxisLock(axis: DragAxis, translationX: number, translationY: number): DragAxis {
  'worklet';
  if (axis !== 'none') return axis;
  const x = Math.abs(known(translationX));
  const y = Math.abs(known(translationY));
  if (Math.max(x, y) < MESSAGE_IMAGE_AXIS_LOCK_DELTA) return 'none';
  return x >= y ? 'x' : 'y';
}

interface DragStart {
  scale: number;
  startX: number;
  translationX: number;
}

/**
 * Whether a drag to the side turns pages. From the left edge to the right it closes, and magnified it moves
 * the picture.
 */
export function messageImagePagerClaimsGesture({ scale, startX, translationX }: DragStart): boolean {
  'worklet';
  if (scale > MESSAGE_IMAGE_MIN_SCALE) return false;
  return !(known(startX) <= MESSAGE_IMAGE_DISMISS_EDGE && known(translationX) > 0);
}

export interface PageDrag {
  translationX: number;
  velocityX: number;
  viewportWidth: number;
}

/** 1 to the newer picture, -1 to the older one, 0 to none: too short, and not flung onwards. */
export function messageImageDragDirection({ translationX, velocityX, viewportWidth }: PageDrag): 1 | -1 | 0 {
  const way = known(translationX);
  const speed = known(velocityX);
  const width = known(viewportWidth);
  const isFar = width > 0 && Math.abs(way) > width * MESSAGE_IMAGE_PAGE_COMMIT_RATIO;
  const isFlung = Math.abs(speed) > MESSAGE_IMAGE_PAGE_COMMIT_VELOCITY && speed * way > 0;
  if (way === 0 || !(isFar || isFlung)) return 0;
  return way < 0 ? 1 : -1;
}

interface TappedState {
  padOpen: boolean;
  /** The pages were still moving when the finger came down. */
  inertia: boolean;
  scale: number;
}

/** A tap undoes one thing after the other before it closes the viewer. */
export function messageImageSingleTapOutcome({ padOpen, inertia, scale }: TappedState) {
  if (padOpen) return 'swallow';
  if (inertia) return 'stop-inertia';
  return scale > MESSAGE_IMAGE_MIN_SCALE ? 'reset-zoom' : 'close';
}

/** In milliseconds. */
export const messageImageSettleDuration = (reduceMotion: boolean, tokens: typeof motion): number =>
  reduceMotion ? tokens.reduceMotion.allDurations : tokens.standard;
