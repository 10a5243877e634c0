const FIRST_DELAY_MS = 5_000;

/**
 * The delay before the next retry. It doubles with each failure, because a server that has just restarted may need
 * time.
 */
export const backoffDelay = (failures: number, maxMs: number): number =>
  Math.min(FIRST_DELAY_MS * 2 ** (failures - 1), maxMs);
