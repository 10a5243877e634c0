import { useEffect } from 'react';
import { services, usePrincipal } from '@/core/services';
import { startSendingAgain } from '@/core/unsent';
import { deviceRegistration } from './deviceRegistration';
import { runPush } from './runPush';
import { useHasPush } from './useHasPush';

/** A phone that is never idle gets its notifications all the same. */
const LATEST_MS = 1_000;

/**
 * Registers this device for notifications while somebody is signed in, and opens what they tap. While nobody
 * is, it sees to it that the last one's come no more.
 */
export function PushLifecycle() {
  const userId = usePrincipal();
  const hasPush = useHasPush();
  useEffect(() => {
    if (userId === undefined || !hasPush) return;
    let stop: (() => void) | undefined;
    // The first screen comes first.
    const start = requestIdleCallback(
      () => {
        stop = userId ? runPush(userId) : startSendingAgain(services().session, [deviceRegistration]);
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
