import type { ColorTokenName, palette } from '@/ui/theme';

export const VIDEO_SEEK_ACCESSIBILITY_STEP_SEC = 5;
/** Distance of the control from the sides of the screen, where the system has its own gestures. */
export const VIDEO_SEEK_EDGE_GUARD = 48;
export const VIDEO_SEEK_TRACK_PALETTE: keyof typeof palette = 'peek-a-blue';
export const VIDEO_SEEK_ACCENT_TOKEN: ColorTokenName = 'accent.playing';

/** The lowest part of the video in which touches seek, as a share of its height. */
export const VIDEO_SEEK_FRAME_RATIO = 0.2;
/** How far below the video touches still seek if there is no caption line. */
export const VIDEO_SEEK_BELOW_FRAME_FALLBACK = 24;

export interface SeekArea {
  top: number;
  height: number;
  /** Distance of the track from the bottom of the area. */
  trackBottom: number;
}

/**
 * The area in which touches seek: from the lowest part of the video to the end of the caption line. The track is at the
 * lower edge of the video.
 */
export function videoSeekArea({
  frameTop,
  frameHeight,
  captionTop,
  captionLineHeight,
  minTouchTarget,
}: {
  frameTop: number;
  frameHeight: number;
  captionTop: number | null;
  captionLineHeight: number;
  minTouchTarget: number;
}): SeekArea {
  const frameBottom = frameTop + frameHeight;
  const top = frameBottom - Math.max(frameHeight * VIDEO_SEEK_FRAME_RATIO, minTouchTarget);
  const end =
    captionTop === null
      ? frameBottom + VIDEO_SEEK_BELOW_FRAME_FALLBACK
      : Math.max(frameBottom, captionTop + captionLineHeight);
  return { top, height: Math.max(0, end - top), trackBottom: Math.max(0, end - frameBottom) };
}

/** Limits a position to the length of the video. Null while the duration is unknown. */
export function clampSeekPosition(positionSec: number, durationSec: number): number | null {
  'worklet';
  if (!(Number.isFinite(durationSec) && durationSec > 0 && Number.isFinite(positionSec))) return null;
  return Math.min(durationSec, Math.max(0, positionSec));
}

/** The position for a touch at `x` on a track of this width. Null while the width or the duration is unknown. */
export function seekPositionForX(x: number, width: number, durationSec: number): number | null {
  'worklet';
  if (!(Number.isFinite(width) && width > 0)) return null;
  return clampSeekPosition((Math.min(width, Math.max(0, x)) / width) * durationSec, durationSec);
}

/** How far a finger has to move, in points, before a touch seeks or leaves the bar. */
const SEEK_SLOP = 4;
const LEAVE_SLOP = 10;

/**
 * Interprets a touch on the bar after it has moved this far. Along the bar it seeks ("seek"), and across the bar it
 * scrolls the list ("leave"). Null while both are possible.
 */
export function seekTouchIntent(dx: number, dy: number): 'seek' | 'leave' | null {
  'worklet';
  const [along, across] = [Math.abs(dx), Math.abs(dy)];
  if (along >= SEEK_SLOP && along >= across) return 'seek';
  return across >= LEAVE_SLOP && across > along ? 'leave' : null;
}

/** As "m:ss", or "h:mm:ss" from one hour on. */
export function formatVideoTime(seconds: number): string {
  'worklet';
  const whole = Number.isFinite(seconds) ? Math.floor(Math.max(0, seconds)) : 0;
  const hours = Math.floor(whole / 3600);
  const minutes = Math.floor((whole % 3600) / 60);
  const twoDigits = (value: number) => String(value).padStart(2, '0');
  const rest = twoDigits(whole % 60);
  return hours > 0 ? `${hours}:${twoDigits(minutes)}:${rest}` : `${minutes}:${rest}`;
}
