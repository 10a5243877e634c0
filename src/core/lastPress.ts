let pressedAt = Number.NEGATIVE_INFINITY;

/** Call this for everything that the user presses, and when the user pulls a list to refresh it. */
export function recordPress(): void {
  pressedAt = performance.now();
}

/** For presses that `Pressable44` does not handle, and for the keyboard's submit key. */
export const asPress = (action?: () => void) => () => {
  recordPress();
  action?.();
};

/** Whether the user has pressed something since then. `time` is from `performance.now()`. */
export const wasPressedSince = (time: number): boolean => pressedAt > time;
