import type { ReaderEdgeReservation } from './controls';

// The meaning of touches on a page. Lengths are in points and times in milliseconds. `x` is counted from the left edge
// of the page, and `dx` and `dy` from the start of the touch. "next" is the page after the current one.

/** A touch that moves no farther than this, and is shorter than a long press, is a tap. */
export const READER_TOUCH_SLOP = 8;
export const READER_LONG_PRESS_MS = 500;
/** A drag counts as vertical if it moves this many times farther up or down than to the side. */
export const READER_AXIS_CONE = 1.25;
/** The minimum length of a swipe, as a share of the page's width. */
export const READER_DISTANCE_RATIO = 0.12;
const MIN_SWIPE_DISTANCE = 16;
export const READER_FLING_VELOCITY = 0.55;
/** A tap turns the page within this share of the width on either side. */
export const READER_MARGIN_RATIO = 0.25;

/** While any of these is true, touches do not turn pages. */
export interface ReaderInteractionFlags {
  selectionActive: boolean;
  pinchActive: boolean;
  /** The text of a table is open over the page. */
  atomicBlockActive: boolean;
  screenReaderActive: boolean;
}

export type ReaderSwipeIntent = 'next' | 'previous' | 'none';
export type ReaderTapZone = 'previous' | 'centre' | 'next';
/** "boundary": there is no further page. */
export type ReaderNavigationAction = ReaderSwipeIntent | 'close' | 'boundary';

interface Travel {
  dx: number;
  dy: number;
}

export const isReaderBusy = (flags: ReaderInteractionFlags): boolean =>
  flags.selectionActive || flags.pinchActive || flags.atomicBlockActive || flags.screenReaderActive;

export const readerSwipeDistanceThreshold = (width: number): number =>
  Math.max(MIN_SWIPE_DISTANCE, width * READER_DISTANCE_RATIO);

export function readerSwipeIntent({
  dx,
  dy,
  vx,
  vy,
  viewportWidth,
  ...flags
}: Travel & { vx: number; vy: number; viewportWidth: number } & ReaderInteractionFlags): ReaderSwipeIntent {
  if (isReaderBusy(flags) || viewportWidth <= 0) return 'none';
  const wentFar = Math.abs(dx) > Math.abs(dy) && Math.abs(dx) >= readerSwipeDistanceThreshold(viewportWidth);
  const wasFlung = Math.abs(vx) > Math.abs(vy) && Math.abs(vx) >= READER_FLING_VELOCITY;
  if (!wentFar && !wasFlung) return 'none';
  return (wentFar ? dx : vx) < 0 ? 'next' : 'previous';
}

export function readerMarginTapZones(width: number) {
  const end = Math.max(0, width);
  const margin = end * READER_MARGIN_RATIO;
  return {
    previous: { from: 0, to: margin },
    centre: { from: margin, to: end - margin },
    next: { from: end - margin, to: end },
  };
}

export function readerMarginTapZone(x: number, width: number): ReaderTapZone {
  if (width <= 0) return 'centre';
  const { previous, next } = readerMarginTapZones(width);
  if (x <= previous.to) return 'previous';
  return x >= next.from ? 'next' : 'centre';
}

export function readerMarginTapIntent({
  x,
  viewportWidth,
  ...flags
}: { x: number; viewportWidth: number } & ReaderInteractionFlags): ReaderSwipeIntent {
  const zone = readerMarginTapZone(x, viewportWidth);
  return isReaderBusy(flags) || zone === 'centre' ? 'none' : zone;
}

/** Whether the user tries to scroll, and has not seen the hint on how to turn pages. */
export const readerShouldShowVerticalHint = ({
  dx,
  dy,
  alreadyShown,
  ...flags
}: Travel & { alreadyShown: boolean } & ReaderInteractionFlags): boolean =>
  !alreadyShown &&
  !isReaderBusy(flags) &&
  Math.abs(dy) > READER_TOUCH_SLOP &&
  Math.abs(dy) >= Math.abs(dx) * READER_AXIS_CONE;

/** Whether a swipe belongs to the system's back gesture. */
export function readerShouldYieldToSystemEdge({
  reservation: { left, right, everyPage },
  startX,
  dx,
  viewportWidth,
  pageIndex,
}: {
  reservation: ReaderEdgeReservation;
  startX: number;
  dx: number;
  viewportWidth: number;
  pageIndex: number;
}): boolean {
  if (!everyPage && pageIndex !== 0) return false;
  if (left > 0 && startX <= left && dx > 0) return true;
  return right > 0 && viewportWidth > 0 && startX >= viewportWidth - right && dx < 0;
}

export function readerNavigationAction({
  intent,
  pageIndex,
  pageCount,
  startX,
  inline,
  edgeCloseWidth = 24,
  previousChapterAvailable = false,
}: {
  intent: ReaderSwipeIntent;
  pageIndex: number;
  pageCount: number;
  startX: number;
  /** The reader is shown over another screen. */
  inline: boolean;
  edgeCloseWidth?: number;
  previousChapterAvailable?: boolean;
}): ReaderNavigationAction {
  if (intent === 'previous' && pageIndex === 0) {
    if (inline && edgeCloseWidth > 0 && startX <= edgeCloseWidth) return 'close';
    return previousChapterAvailable ? 'previous' : 'boundary';
  }
  return intent === 'next' && pageIndex >= pageCount - 1 ? 'boundary' : intent;
}
