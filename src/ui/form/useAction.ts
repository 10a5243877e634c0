import { onlineManager } from '@tanstack/react-query';
import { useState } from 'react';
import { mayHaveSucceeded } from '@/core/operations';
import { createIdempotencyKeys, type WithIdempotencyKey } from '@/core/operations/createIdempotencyKeys';
import { getCurrentUserId } from '@/core/services';
import { useIsVisible } from '../hooks/useIsVisible';
import { describeUnsentError } from '../state/describeError';
import { showToast } from '../toastStore';
import { useSingleAction } from './useSingleAction';

interface ActionOptions {
  /**
   * For screens that do not render `error`, but show a toast. `isVisible` is false when the user has left the screen or
   * closed the sheet meanwhile.
   */
  onError?(error: unknown, isVisible: boolean): unknown;
  /**
   * Refetches what the action changes. Also called after an error, because the server may have done it. The action
   * counts as running until the returned promise resolves, except offline: then the refetch waits for the network.
   */
  refetch?(): unknown;
}

/** Toasts for a user who has left before the action failed. */
interface AfterLeaving {
  failed: string;
  /** The response was lost, or the server has failed. It may have done it. */
  unclear: string;
}

function tellAfterLeaving(error: unknown, { failed, unclear }: AfterLeaving): void {
  const reason = describeUnsentError(error);
  if (mayHaveSucceeded(error)) showToast(unclear);
  else showToast(reason ? `${failed}：${reason}` : failed);
}

/**
 * For buttons that save something. Runs one action at a time, and never rejects. The action wraps each request that
 * creates something in `withKey`: if the response is lost, the next press repeats the same request.
 */
export function useAction({ onError, refetch }: ActionOptions = {}) {
  const { pending, run: runOnce } = useSingleAction();
  const [withKey] = useState(createIdempotencyKeys);
  const [error, setError] = useState<unknown>(null);
  const isVisible = useIsVisible();

  /** Pass `afterLeaving` if only `error` tells the user about a failure. */
  const run = (
    action: (withKey: WithIdempotencyKey) => Promise<unknown>,
    afterLeaving?: AfterLeaving,
  ): Promise<void> =>
    runOnce(async () => {
      const userId = getCurrentUserId();
      setError(null);
      try {
        await action(withKey);
      } catch (failure) {
        setError(failure);
        const isSeen = isVisible();
        // After a sign-out or an expired session, another user or the sign-in page would show the toast.
        const isSameUser = !!userId && getCurrentUserId() === userId;
        if (afterLeaving && !isSeen && isSameUser) tellAfterLeaving(failure, afterLeaving);
        await onError?.(failure, isSeen);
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
