/** An answer says its time in whole seconds, and was on its way for a while. */
const TOLERANCE_MS = 3000;

/** Slow answers move the clock by less than this. */
const STEADY_MS = 30_000;

/** A moment on this device, to be kept. */
export interface Moment {
  at: number;
  /** How far the server was ahead; missing while it had not been heard. */
  aheadMs?: number;
}

/**
 * The server's clock, as its answers tell it in their header "Date". What expires does so by that clock,
 * while the clock of a phone may be minutes off.
 */
function createServerClock() {
  /**
   * How far the server is ahead of this device. Stays as it is while the answers agree with it, and 0 where
   * both do.
   */
  let aheadMs = 0;
  let isHeard = false;

  return {
    hear({ headers }: Pick<Response, 'headers'>, now = Date.now()): void {
      const heardMs = Date.parse(headers.get('date') ?? '') - now;
      isHeard ||= !Number.isNaN(heardMs);
      if (Math.abs(heardMs - aheadMs) > TOLERANCE_MS)
        aheadMs = Math.abs(heardMs) > TOLERANCE_MS ? heardMs : 0;
    },

    now: (): number => Date.now() + aheadMs,

    /** A moment that the server has named, by this device's clock: for timers, and to compare with `Date.now()`. */
    toDeviceTime: (iso: string): number => Date.parse(iso) - aheadMs,

    moment: (): Moment => ({ at: Date.now(), aheadMs: isHeard ? aheadMs : undefined }),

    /** A kept moment by the server's clock; NaN where this device's clock may have been put right since. */
    timeOf({ at, aheadMs: wasAheadMs = Number.NaN }: Moment): number {
      const isSteady = isHeard && Math.abs(wasAheadMs - aheadMs) < STEADY_MS;
      return isSteady ? at + aheadMs : Number.NaN;
    },
  };
}

export const serverClock = createServerClock();
