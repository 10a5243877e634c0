import { useEffect } from 'react';
import { usePrincipal } from '@/core/services';
import { runPush } from './runPush';
import { useHasPush } from './useHasPush';

/** A phone that is never idle gets its notifications all the same. */
const LATEST_MS = 1_000;

/** Registers this device for notifications while somebody is signed in, and opens what they tap. */
export function PushLifecycle() {
  const userId = usePrincipal();
  const hasPush = useHasPush();
  useEffect(() => {
    if (!userId || !hasPush) return;
    let stop: (() => void) | undefined;
    // The first screen comes first.
    const start = requestIdleCallback(
      () => {
        stop = runPush(userId);
      },
      { timeout: LATEST_MS },
    );
    return () => {
      cancelIdleCallback(start);
      stop?.();
    };
  }, [userId, hasPush]);
  return null;
}
