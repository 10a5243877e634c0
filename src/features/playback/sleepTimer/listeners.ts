/**
 * Calls its functions in the order in which they were added, even if one of them throws. Functions that are added or
 * removed during a call take effect from the next call on.
 */
export function createListeners<Arguments extends unknown[], Result = void>() {
  const listeners = new Set<(...args: Arguments) => Result>();

  function callSafely(listener: (...args: Arguments) => Result, args: Arguments): Result | undefined {
    try {
      return listener(...args);
    } catch {
      return undefined;
    }
  }

  return {
    add(listener: (...args: Arguments) => Result): () => void {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
    notify(...args: Arguments): void {
      for (const listener of [...listeners]) callSafely(listener, args);
    },
    /** Whether one of the functions returns true. The functions after it are not called. */
    someReturnTrue: (...args: Arguments): boolean =>
      [...listeners].some((listener) => callSafely(listener, args) === true),
  };
}
