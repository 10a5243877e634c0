const FIRST_MS = 5_000;

/** How long to wait after so many failures in a row. What has just come back often needs a moment. */
export const backoffDelay = (failures: number, longestMs: number): number =>
  Math.min(FIRST_MS * 2 ** (failures - 1), longestMs);
