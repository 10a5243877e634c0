import { focusManager } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { retryDelayAfter } from '@/core/contract/retryDelayAfter';
import { hasRetryTime, isServerError } from '@/core/operations';
import { onReconnect } from '@/core/reachability';
import type { ServerQuery, ServerState } from './serverQuery';

const MAX_DELAY_MS = 60_000;
/** A server with an internal error may need long to recover. */
const FAULT_DELAY_MS = 30_000;

/** What the user sees during a background retry. */
interface Shown {
  state: 'offline' | 'maintenance' | 'failed';
  error: unknown;
}

/**
 * Retries a query after a temporary error: after a delay, when the network is back, and when the user returns to the
 * app. During such a retry, the screen stays as it was: `trying` is the state before the retry, and null at other
 * times. `shown` is the state that the screen has to show. Call `show` when the user presses "retry", so that the
 * screen shows that the query is loading.
 */
export function useBackgroundRetry(query: ServerQuery, state: ServerState | null) {
  const { error } = query;
  const [trying, setTrying] = useState<Shown | null>(null);
  const failures = useRef(0);
  // Counted, because a retry may fail before anything has rendered.
  const [retryCount, setRetryCount] = useState(0);
  const isTemporary =
    state === 'offline' ||
    state === 'maintenance' ||
    (state === 'failed' && (isServerError(error) || hasRetryTime(error)));

  const retry = useEffectEvent(async () => {
    if (!focusManager.isFocused() || query.isPaused) return;
    setTrying({ state: state as Shown['state'], error });
    await query.refetch();
    setTrying(null);
    setRetryCount((count) => count + 1);
  });
  const nextDelay = useEffectEvent(() => {
    failures.current += 1;
    const delay = retryDelayAfter(error, failures.current, MAX_DELAY_MS);
    return state === 'failed' ? Math.max(delay, FAULT_DELAY_MS) : delay;
  });
  const onReturn = useEffectEvent((isDue: boolean) => {
    if (isDue || !hasRetryTime(error)) retry();
  });

  const isRunning = trying !== null || query.isFetching;
  // biome-ignore lint/correctness/useExhaustiveDependencies: each retry is followed by the next delay
  useEffect(() => {
    if (isRunning) return;
    if (!isTemporary) {
      failures.current = 0;
      return;
    }
    let isDue = false;
    const timer = setTimeout(() => {
      isDue = true;
      retry();
    }, nextDelay());
    const stops = [onReconnect(() => retry()), focusManager.subscribe(() => onReturn(isDue))];
    return () => {
      clearTimeout(timer);
      for (const stop of stops) stop();
    };
  }, [isTemporary, isRunning, retryCount]);
  const shown = trying && state === 'loading' ? trying : { state, error };
  return { trying, shown, show: () => setTrying(null) };
}
