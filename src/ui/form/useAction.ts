import { onlineManager } from '@tanstack/react-query';
import { useState } from 'react';
import { createIdempotencyKeys, type WithIdempotencyKey } from '@/core/operations/createIdempotencyKeys';
import { useSingleAction } from './useSingleAction';

interface ActionOptions {
  /** For screens that do not render `error`, but show a toast. */
  onError?(error: unknown): unknown;
  /**
   * Refetches what the action changes. Also called after an error, because the server may have done it. The action
   * counts as running until the returned promise resolves, except offline: then the refetch waits for the network.
   */
  refetch?(): unknown;
}

/**
 * For buttons that save something. Runs one action at a time, and never rejects. The action wraps each request that
 * creates something in `withKey`: if the response is lost, the next press repeats the same request.
 */
export function useAction({ onError, refetch }: ActionOptions = {}) {
  const { pending, run: runOnce } = useSingleAction();
  const [withKey] = useState(createIdempotencyKeys);
  const [error, setError] = useState<unknown>(null);

  const run = (action: (withKey: WithIdempotencyKey) => Promise<unknown>): Promise<void> =>
    runOnce(async () => {
      setError(null);
      try {
        await action(withKey);
      } catch (failure) {
        setError(failure);
        await onError?.(failure);
      }
      const refetched = refetch?.();
      if (onlineManager.isOnline()) await refetched;
    });

  return {
    pending,
    /** Why the last action failed, or null. */
    error,
    /** Call it when the user has corrected what the error was about. */
    clearError: () => setError(null),
    run,
  };
}
