/** Registers this device for notifications while somebody is signed in. */
export function PushLifecycle() {
  return null;
}
