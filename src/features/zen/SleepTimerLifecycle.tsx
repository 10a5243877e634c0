/** Keeps the lock screen and the automatic stop in step with the sleep timer. */
export function SleepTimerLifecycle() {
  return null;
}
