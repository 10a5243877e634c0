export interface TapGesture {
  press(onSingle: () => void, onDouble: () => void): void;
  /** Forgets a tap that still waits for a second one. */
  dispose(): void;
}

/** Tells one tap from two: the first waits out the window before it counts. */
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
