const MAX_AFTER_ERRORS = 2;
const MAX_AFTER_STALLS = 1;
/** Errors this close to each other are one place of the video that does not play. */
const ONE_PLACE_SEC = 1;

/** How many players an address may still get in place of one that broke, or that never got ready. */
export function createReloadBudget() {
  let address = '';
  let errors = 0;
  let stalls = 0;
  let errorAtSec = Number.NEGATIVE_INFINITY;

  function restart(uri: string) {
    address = uri;
    errors = 0;
    stalls = 0;
    errorAtSec = Number.NEGATIVE_INFINITY;
  }

  /** A player that gets ready where the last one broke has proved nothing yet: it may break there again. */
  function forgiveOtherPlaces(positionSec: number) {
    if (Math.abs(positionSec - errorAtSec) > ONE_PLACE_SEC) errors = 0;
  }

  function takeAfterError(): boolean {
    if (errors >= MAX_AFTER_ERRORS) return false;
    errors += 1;
    return true;
  }

  return {
    restart,
    use(uri: string): void {
      if (uri !== address) restart(uri);
    },
    ready(positionSec: number): void {
      stalls = 0;
      forgiveOtherPlaces(positionSec);
    },
    takeAfterError(positionSec: number): boolean {
      forgiveOtherPlaces(positionSec);
      errorAtSec = positionSec;
      return takeAfterError();
    },
    /** For a player that has not shown yet whether it works. */
    takeForReturn: takeAfterError,
    takeAfterStall(): boolean {
      if (stalls >= MAX_AFTER_STALLS) return false;
      stalls += 1;
      return true;
    },
  };
}
