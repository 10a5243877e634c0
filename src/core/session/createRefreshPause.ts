import { hasRetryTime } from '@/core/contract/callErrors';
import { retryDelayAfter } from '@/core/contract/retryDelayAfter';
import { wasPressedSince } from '@/core/lastPress';

const MAX_PAUSE_MS = 60_000;
const NO_PAUSE = { failures: 0, startedAt: 0, endsAt: 0, isSetByServer: false };

/**
 * The time in which no token refresh is sent, because the server cannot do it now. When the user presses something, one
 * is sent earlier, unless the server has set the end.
 */
export function createRefreshPause() {
  // The times are from `performance.now()`, which does not change with the device's clock.
  let pause = NO_PAUSE;
  return {
    /** Begins after a refresh that has failed with this error. The pause grows with each failure. */
    begin(error: unknown): void {
      const now = performance.now();
      // An early refresh by a press does not make the next pause longer.
      const failures = pause.failures + (now < pause.endsAt ? 0 : 1);
      pause = {
        failures,
        startedAt: now,
        endsAt: now + retryDelayAfter(error, failures, MAX_PAUSE_MS),
        isSetByServer: hasRetryTime(error),
      };
    },
    end(): void {
      pause = NO_PAUSE;
    },
    remainingMs(): number {
      const { startedAt, endsAt, isSetByServer } = pause;
      return !isSetByServer && wasPressedSince(startedAt) ? 0 : Math.max(0, endsAt - performance.now());
    },
  };
}
