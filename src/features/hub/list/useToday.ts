import { useSyncExternalStore } from 'react';
import { AppState } from 'react-native';

function subscribe(onChange: () => void) {
  const subscription = AppState.addEventListener('change', onChange);
  return () => subscription.remove();
}

const today = () => new Date().toDateString();

/** The date, also for those who come back to the app on another day. */
export const useToday = (): string => useSyncExternalStore(subscribe, today);
