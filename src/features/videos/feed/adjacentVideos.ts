/**
 * Whether the videos next to the active one may load. "stopped": the connection was too slow for all of them. They load
 * again when the active video is fully buffered, or after the next swipe. Without this state, they would start and stop
 * all the time.
 */
export type AdjacentVideos = 'waiting' | 'loading' | 'stopped';

/** Players on phones buffer more than this. */
const ENOUGH_SEC = 4;
const LOW_SEC = 1.5;
/** A single low report means nothing: after a seek, the buffer is always empty for a moment. */
const MAX_LOW_REPORTS = 3;

/** How much of the active video is buffered. Its player reports this twice a second. */
export interface BufferState {
  bufferedSec: number;
  /** Until the end of the video. */
  remainingSec: number;
}

/** The two values are measured separately, so they never match exactly. */
const isFullyBuffered = ({ bufferedSec, remainingSec }: BufferState): boolean =>
  remainingSec - bufferedSec < 0.5;

/**
 * `lowReports`: how many reports in a row had a low buffer, including this one. Null for the first report of a video.
 */
export function adjacentVideosAfter(
  current: AdjacentVideos,
  buffer: BufferState,
  lowReports: number | null,
): AdjacentVideos {
  if (isFullyBuffered(buffer)) return 'loading';
  // A video that becomes active with a small buffer gets the whole connection. The previous video stops loading too.
  if (lowReports === null) return buffer.bufferedSec >= ENOUGH_SEC ? current : 'waiting';
  if (current === 'waiting') return buffer.bufferedSec >= ENOUGH_SEC ? 'loading' : current;
  return current === 'loading' && lowReports >= MAX_LOW_REPORTS ? 'stopped' : current;
}

/** Players stall before their buffer is empty. So the limit is higher while the buffer shrinks. */
export const isBufferLow = (buffer: BufferState, previousSec: number): boolean =>
  !isFullyBuffered(buffer) && buffer.bufferedSec < (buffer.bufferedSec < previousSec ? ENOUGH_SEC : LOW_SEC);

/** The state after a swipe. If the connection was fast enough before, it is expected to be so for the next video. */
export const adjacentVideosAfterSwipe = (before: AdjacentVideos, hasPublicFile: boolean): AdjacentVideos =>
  before === 'loading' || !hasPublicFile ? 'loading' : 'waiting';
