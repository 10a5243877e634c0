import type { ReaderSettings } from '../settings';

// Pages are cut by a guess of how many characters a line holds. Where the device draws prose wider than that, a page
// turns out too high, and the guess is lowered until it fits.

export const READER_METRICS_MIN_SCALE = 0.7;
export const READER_METRICS_STEP = 0.02;
/** Prose that is this much too high still counts as fitting. */
export const READER_METRICS_TOLERANCE = 1.02;

/**
 * The scale after prose of a page was drawn `measured` points high where it had `room`: the page's `proseRoom`. Tables
 * and the like shrink to what is left, so their height says nothing about the guess.
 */
export function nextReaderContentScale(scale: number, measured: number, room: number): number {
  if (!(scale > 0 && Number.isFinite(scale))) return 1;
  if (!(measured > 0 && room > 0 && Number.isFinite(measured) && Number.isFinite(room))) return scale;
  if (measured <= room * READER_METRICS_TOLERANCE) return scale;
  // What lies a hair's breadth below a step is that step.
  const steps = Math.floor((scale * room) / measured / READER_METRICS_STEP + 1e-9);
  const stepped = Math.round(steps * READER_METRICS_STEP * 100) / 100;
  return Math.max(READER_METRICS_MIN_SCALE, Math.min(scale, stepped));
}

interface Metrics
  extends Pick<ReaderSettings, 'fontSize' | 'lineHeight' | 'letterSpacing' | 'pageWidth' | 'fontId'> {
  width: number;
  height: number;
  fontScale: number;
}

/** What the scale was found for. Whatever changes here starts at 1 again. */
export const readerMetricsKey = (metrics: Metrics): string =>
  [
    Math.round(metrics.width),
    Math.round(metrics.height),
    metrics.fontSize,
    metrics.lineHeight,
    metrics.letterSpacing,
    metrics.pageWidth,
    metrics.fontId,
    Math.round(metrics.fontScale * 100),
  ].join('|');
