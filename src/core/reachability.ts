import { onlineManager } from '@tanstack/react-query';
import { backoffDelay } from './backoffDelay';

/** A host that fails for a shorter time does not count as unreachable. */
const MIN_OUTAGE_MS = 3_000;

/** The time of the first failure of each unreachable host. */
const failingSince = new Map<string, number>();
const listeners = new Set<() => void>();

/**
 * Call this after every request. `isReachable` is false when the host has not responded, or something else has
 * responded in its place, such as the sign-in page of a WiFi.
 */
export function reportRequestResult(url: string | URL, isReachable: boolean): void {
  if (isReachable && !failingSince.size) return;
  const { host } = new URL(url);
  const since = failingSince.get(host);
  if (!isReachable) {
    if (since === undefined) failingSince.set(host, performance.now());
    return;
  }
  if (since === undefined) return;
  failingSince.delete(host);
  if (performance.now() - since < MIN_OUTAGE_MS) return;
  for (const listener of [...listeners]) listener();
}

/**
 * Calls `listener` when failed requests are worth a retry: the network has returned, or a host responds again after a
 * while. The second case matters behind the sign-in page of a WiFi and during a server's maintenance, when the device
 * reports no network failure.
 */
export function onReconnect(listener: () => void): () => void {
  listeners.add(listener);
  const stopNetworkListener = onlineManager.subscribe((isOnline) => isOnline && listener());
  return () => {
    listeners.delete(listener);
    stopNetworkListener();
  };
}

const networkListeners = new Set<() => void>();

/** Call this when the device has switched to another network or is online again. */
export function reportNetworkChange(): void {
  for (const listener of [...networkListeners]) listener();
}

/** For open connections: after a change of the network they may be dead without any error. */
export function onNetworkChange(listener: () => void): () => void {
  networkListeners.add(listener);
  return () => void networkListeners.delete(listener);
}

const MAX_DELAYED_RETRIES = 4;
const MAX_DELAY_MS = 60_000;

/**
 * Schedules a retry for what fails without a reason, such as an image. Retries when the network or a host returns. The
 * first failures are also retried after a delay, because the network may never have been lost.
 */
export function onRetryWorthwhile(failures: number, retry: () => void): () => void {
  const timer =
    failures <= MAX_DELAYED_RETRIES ? setTimeout(retry, backoffDelay(failures, MAX_DELAY_MS)) : undefined;
  const stop = onReconnect(retry);
  return () => {
    clearTimeout(timer);
    stop();
  };
}
