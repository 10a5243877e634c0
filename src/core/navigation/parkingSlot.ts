const TIME_TO_LIVE_MS = 300_000;

/**
 * Holds the one input that a screen about to open will ask for. It lives in memory, a newer one replaces it, and
 * once stale it is dropped by the next read.
 */
export function createParkingSlot<Value>() {
  let parked: { value: Value; parkedAt: number } | null = null;
  const listeners = new Set<() => void>();
  const notify = () => {
    for (const listener of [...listeners]) listener();
  };

  return {
    park(value: Value): void {
      parked = { value, parkedAt: Date.now() };
      notify();
    },
    /** Leaves the value where it is. */
    peek(): Value | null {
      if (parked && Date.now() - parked.parkedAt > TIME_TO_LIVE_MS) parked = null;
      return parked ? parked.value : null;
    },
    isEmpty: () => parked === null,
    clear(): void {
      parked = null;
      notify();
    },
    subscribe(listener: () => void): () => void {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
  };
}
