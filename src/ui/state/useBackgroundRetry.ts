import { focusManager } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { retryDelayAfter } from '@/core/contract/retryDelayAfter';
import { isApiError, isServerFault, isTransportError } from '@/core/operations';
import { onReconnect } from '@/core/reach';
import type { ServerQuery, ServerState } from './serverQuery';

const LONGEST_PAUSE_MS = 60_000;
/** Over a fault of its own a server may stumble for long. */
const FAULT_PAUSE_MS = 30_000;

/** The server has said when it takes the request again. */
const namesItsTime = (error: unknown): boolean =>
  (isApiError(error) || isTransportError(error)) && !!error.retryAfterMs;

/** What the reader sees while a quiet try runs. */
interface Shown {
  state: 'offline' | 'away' | 'failed';
  error: unknown;
}

/**
 * Tries a read again that found no server, one that rests, stumbled or has too much to do: after growing pauses or when
 * the server said, when other requests are answered again, and when its reader comes back to the app. While
 * such a try is under way nothing has changed for the reader, and `trying` is what they still see. Unless
 * they press for one themselves: then `show` ends the silence. `shown` is why there is no data, as they see it.
 */
export function useBackgroundRetry(query: ServerQuery, state: ServerState | null) {
  const { error } = query;
  const [trying, setTrying] = useState<Shown | null>(null);
  const failures = useRef(0);
  // A try may fail so quickly that nobody sees it run.
  const [tries, setTries] = useState(0);
  const isPassing =
    state === 'offline' ||
    state === 'away' ||
    (state === 'failed' && (isServerFault(error) || namesItsTime(error)));

  const retry = useEffectEvent(async () => {
    if (!focusManager.isFocused() || query.isPaused) return;
    setTrying({ state: state as Shown['state'], error });
    await query.refetch();
    setTrying(null);
    setTries((count) => count + 1);
  });
  const nextPause = useEffectEvent(() => {
    failures.current += 1;
    const pause = retryDelayAfter(error, failures.current, LONGEST_PAUSE_MS);
    return state === 'failed' ? Math.max(pause, FAULT_PAUSE_MS) : pause;
  });
  const comeBack = useEffectEvent((isDue: boolean) => {
    if (isDue || !namesItsTime(error)) retry();
  });

  const isUnderWay = trying !== null || query.isFetching;
  // biome-ignore lint/correctness/useExhaustiveDependencies: each try is followed by the next pause
  useEffect(() => {
    if (isUnderWay) return;
    if (!isPassing) {
      failures.current = 0;
      return;
    }
    let isDue = false;
    const timer = setTimeout(() => {
      isDue = true;
      retry();
    }, nextPause());
    const stops = [onReconnect(() => retry()), focusManager.subscribe(() => comeBack(isDue))];
    return () => {
      clearTimeout(timer);
      for (const stop of stops) stop();
    };
  }, [isPassing, isUnderWay, tries]);
  const shown = trying && state === 'loading' ? trying : { state, error };
  return { trying, shown, show: () => setTrying(null) };
}
