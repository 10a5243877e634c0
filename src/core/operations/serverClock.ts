/** An answer says its time in whole seconds, and was on its way for a while. */
const TOLERANCE_MS = 3000;

/**
 * The server's clock, as its answers tell it in their header "Date". What expires does so by that clock, while the clock
 * of a phone may be minutes off.
 */
function createServerClock() {
  /** How far the server is ahead of this device. Stays as it is while the answers agree with it, and 0 where both do. */
  let aheadMs = 0;

  return {
    hear({ headers }: Pick<Response, 'headers'>, now = Date.now()): void {
      const heardMs = Date.parse(headers.get('date') ?? '') - now;
      if (Math.abs(heardMs - aheadMs) > TOLERANCE_MS)
        aheadMs = Math.abs(heardMs) > TOLERANCE_MS ? heardMs : 0;
    },

    now: (): number => Date.now() + aheadMs,

    /** A moment that the server has named, by this device's clock: for timers, and to compare with `Date.now()`. */
    toDeviceTime: (iso: string): number => Date.parse(iso) - aheadMs,
  };
}

export const serverClock = createServerClock();
