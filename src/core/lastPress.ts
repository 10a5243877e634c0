let pressedAt = Number.NEGATIVE_INFINITY;

/** Call this for everything that the user presses, and when the user pulls a list to refresh it. */
export function recordPress(): void {
  pressedAt = performance.now();
}

/** Whether the user has pressed something since then. `time` is from `performance.now()`. */
export const wasPressedSince = (time: number): boolean => pressedAt > time;
