/** The `Date` header has whole seconds, and the response took a while to arrive. */
const TOLERANCE_MS = 3000;

/**
 * Slow responses change the measured difference by less than this. A larger change means that the device's clock was
 * set.
 */
const CLOCK_CHANGE_MS = 30_000;

/** A time by this device's clock, for storing. */
export interface Moment {
  at: number;
  /** How far the server's clock was ahead. Undefined before the first response. */
  aheadMs?: number;
}

/**
 * The server's clock, known from the `Date` header of its responses. It decides what has expired, because the clock of
 * a phone may be minutes off.
 */
function createServerClock() {
  /** How far the server's clock is ahead of this device's. Small differences between responses do not change it. */
  let aheadMs = 0;
  let isKnown = false;

  return {
    updateFrom({ headers }: Pick<Response, 'headers'>, now = Date.now()): void {
      const measuredMs = Date.parse(headers.get('date') ?? '') - now;
      isKnown ||= !Number.isNaN(measuredMs);
      if (Math.abs(measuredMs - aheadMs) > TOLERANCE_MS)
        aheadMs = Math.abs(measuredMs) > TOLERANCE_MS ? measuredMs : 0;
    },

    now: (): number => Date.now() + aheadMs,

    /** Converts a time of the server to this device's clock, for timers and comparisons with `Date.now()`. */
    toDeviceTime: (iso: string): number => Date.parse(iso) - aheadMs,

    moment: (): Moment => ({ at: Date.now(), aheadMs: isKnown ? aheadMs : undefined }),

    /** Converts a stored time to the server's clock. NaN if this device's clock may have been changed since. */
    timeOf({ at, aheadMs: wasAheadMs = Number.NaN }: Moment): number {
      const isUnchanged = isKnown && Math.abs(wasAheadMs - aheadMs) < CLOCK_CHANGE_MS;
      return isUnchanged ? at + aheadMs : Number.NaN;
    },
  };
}

export const serverClock = createServerClock();
