import type { ViewStyle } from 'react-native';
import { minHitTarget, spacing } from '@/ui/primitives/tokens';

// The places of the video, the captions and the controls on a page of the feed, in points.

export const MIN_TOUCH_TARGET = minHitTarget;
export const VIDEO_ASPECT_RATIO = 16 / 9;
/** The centre of the video is at a third of the page's height. */
export const FEED_VIDEO_CENTER_RATIO = 1 / 3;

/** The size of the dots below the playlist's name. There is one for each playlist. */
export const PLAYLIST_DOT = 5;
export const FEED_HEADER_HEIGHT = spacing[2] + MIN_TOUCH_TARGET + PLAYLIST_DOT + spacing[2];

/** Enough for the caption button above the seek bar. */
const MIN_FRAME_HEIGHT = 2 * MIN_TOUCH_TARGET + spacing[2];

/** Centres a small control in an area that is large enough for a finger. */
export const touchTargetBox = (): ViewStyle => ({
  minWidth: MIN_TOUCH_TARGET,
  minHeight: MIN_TOUCH_TARGET,
  alignItems: 'center',
  justifyContent: 'center',
});

/** How far the touch area of a small control extends beyond it on each side. */
export const touchTargetOffset = (visualSize: number): number =>
  Math.max(0, (MIN_TOUCH_TARGET - visualSize) / 2);

export interface FeedGeometry {
  frameTop: number;
  frameHeight: number;
  frameBottom: number;
  captionTop: number;
}

/**
 * The place of the video on its page. In a low and wide window, the video is narrower than the page, so that there is
 * space above and below it.
 */
export function calculateFeedGeometry(
  pageWidth: number,
  pageHeight: number,
  captionGap: number,
  { above = 0, below = 0 }: { above?: number; below?: number } = {},
): FeedGeometry {
  const height = Math.max(1, pageHeight);
  const room = Math.min(height, Math.max(MIN_FRAME_HEIGHT, height - above - below));
  const frameHeight = Math.min(Math.max(1, pageWidth) / VIDEO_ASPECT_RATIO, room);
  const centred = height * FEED_VIDEO_CENTER_RATIO - frameHeight / 2;
  const lowest = Math.min(height - frameHeight, height - below - frameHeight);
  const frameTop = Math.max(0, above, Math.min(lowest, centred));
  const frameBottom = frameTop + frameHeight;
  return {
    frameTop,
    frameHeight,
    frameBottom,
    captionTop: Math.min(height, frameBottom + Math.max(0, captionGap)),
  };
}

/**
 * The distance of the title from the bottom of the page. A high title block moves down before it covers the controls
 * above.
 */
export function feedMetaBottomOffset({
  pageHeight,
  metaHeight,
  requestedBottom,
  chromeBottom,
  minGap,
}: {
  pageHeight: number;
  /** 0 until it has been measured. */
  metaHeight: number;
  requestedBottom: number;
  /** The lower edge of the controls, measured from the top of the page. */
  chromeBottom: number;
  minGap: number;
}): number {
  if (metaHeight <= 0) return requestedBottom;
  const highest = pageHeight - (chromeBottom + minGap) - metaHeight;
  return Math.max(0, Math.min(requestedBottom, highest));
}

/** The row that is nearest to this scroll offset. */
export function indexFromOffset(offset: number, pageHeight: number, rowCount: number): number | null {
  if (!(pageHeight > 0 && rowCount > 0 && Number.isFinite(offset))) return null;
  return Math.max(0, Math.min(rowCount - 1, Math.round(offset / pageHeight)));
}
