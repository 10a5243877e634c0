import { useSyncExternalStore } from 'react';
import { AppState } from 'react-native';
import { serverClock } from '@/core/operations';

const CHECK_MS = 60_000;

const createFormat =
  () =>
  <Values extends unknown[], Text>(format: (...values: Values) => Text, ...values: Values): Text =>
    format(...values);

let day = '';
let current = createFormat();

/** Returns the same function until the day or the time zone changes. */
function getFormat() {
  const now = new Date(serverClock.now());
  const today = `${now.toDateString()} ${now.getTimezoneOffset()}`;
  if (today !== day) current = createFormat();
  day = today;
  return current;
}

const listeners = new Set<() => void>();
let stop = () => {};

/** All texts on a screen share one timer. */
function subscribe(listener: () => void) {
  const check = () => {
    for (const each of listeners) each();
  };
  if (listeners.size === 0) {
    const timer = setInterval(check, CHECK_MS);
    const subscription = AppState.addEventListener('change', check);
    stop = () => {
      clearInterval(timer);
      subscription.remove();
    };
  }
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
    if (listeners.size === 0) stop();
  };
}

/**
 * For every time that is shown: `const format = useTimeFormat()`, then `format(localDay, note.createdAt)`. The text is
 * formatted again after midnight, and when the device has moved to another time zone.
 */
export const useTimeFormat = () => useSyncExternalStore(subscribe, getFormat);
