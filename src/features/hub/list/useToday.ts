import { useSyncExternalStore } from 'react';
import { AppState } from 'react-native';
import { serverClock } from '@/core/operations';

function subscribe(onChange: () => void) {
  const subscription = AppState.addEventListener('change', onChange);
  let midnight: ReturnType<typeof setTimeout>;
  function waitForMidnight() {
    const now = serverClock.now();
    midnight = setTimeout(
      () => {
        onChange();
        waitForMidnight();
      },
      new Date(now).setHours(24, 0, 0, 0) - now,
    );
  }
  waitForMidnight();
  return () => {
    subscription.remove();
    clearTimeout(midnight);
  };
}

const today = () => new Date(serverClock.now()).toDateString();

/** The current date. Changes at midnight, and when the user returns to the app on another day. */
export const useToday = (): string => useSyncExternalStore(subscribe, today);
