import { focusManager } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useState } from 'react';
import type { ServerQuery } from './serverQuery';

const PAUSE_MS = 15_000;

/**
 * Tries a read again that found no server: now and then, and when its reader comes back to the app. The return of the
 * phone's network is the cache's own affair. While such a try is under way nothing has changed for the reader, unless
 * they press for one themselves: then `show` ends the silence.
 */
export function useQuietRetry(query: ServerQuery, isOutOfReach: boolean) {
  const [isTrying, setIsTrying] = useState(false);
  const retry = useEffectEvent(async () => {
    if (!focusManager.isFocused() || query.isPaused) return;
    setIsTrying(true);
    try {
      await query.refetch();
    } finally {
      setIsTrying(false);
    }
  });
  const isWaiting = isOutOfReach || isTrying;
  useEffect(() => {
    if (!isWaiting) return;
    const timer = setInterval(() => retry(), PAUSE_MS);
    const unsubscribe = focusManager.subscribe(() => {
      retry();
    });
    return () => {
      clearInterval(timer);
      unsubscribe();
    };
  }, [isWaiting]);
  return { isTrying, show: () => setIsTrying(false) };
}
