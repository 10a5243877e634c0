export interface TapGesture {
  press(onSingle: () => void, onDouble: () => void): void;
  /** Cancels a tap that is still waiting for a second one. */
  dispose(): void;
}

/**
 * Distinguishes single taps from double taps. A single tap takes effect only after the time for a second one has
 * passed.
 */
export function createTapGesture(windowMs: number): TapGesture {
  let waiting: ReturnType<typeof setTimeout> | null = null;
  const dispose = () => {
    if (waiting !== null) clearTimeout(waiting);
    waiting = null;
  };
  return {
    press(onSingle, onDouble) {
      if (waiting !== null) {
        dispose();
        onDouble();
        return;
      }
      waiting = setTimeout(() => {
        waiting = null;
        onSingle();
      }, windowMs);
    },
    dispose,
  };
}
