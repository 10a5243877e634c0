/**
 * Functions in the order in which they came. One that throws keeps none of the others from being called, and who
 * comes or goes during a round counts from the next one on.
 */
export function createListeners<Arguments extends unknown[], Answer = void>() {
  const listeners = new Set<(...args: Arguments) => Answer>();

  function answerOf(listener: (...args: Arguments) => Answer, args: Arguments): Answer | undefined {
    try {
      return listener(...args);
    } catch {
      return undefined;
    }
  }

  return {
    add(listener: (...args: Arguments) => Answer): () => void {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
    tell(...args: Arguments): void {
      for (const listener of [...listeners]) answerOf(listener, args);
    },
    /** Asks until one says yes. */
    someSayYes: (...args: Arguments): boolean =>
      [...listeners].some((listener) => answerOf(listener, args) === true),
  };
}
