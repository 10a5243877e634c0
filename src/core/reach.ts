import { onlineManager } from '@tanstack/react-query';
import { backoffDelay } from './backoffDelay';

/** A host that fails now and then, between good answers, has not been away. */
const SHORTEST_ABSENCE_MS = 3_000;

/** Since when hosts have not answered as they should. */
const awaySince = new Map<string, number>();
const listeners = new Set<() => void>();

/** Told by every road to a host how its last request has ended. */
export function reportRequestResult(url: string | URL, isThere: boolean): void {
  if (isThere && !awaySince.size) return;
  const { host } = new URL(url);
  const since = awaySince.get(host);
  if (!isThere) {
    if (since === undefined) awaySince.set(host, performance.now());
    return;
  }
  if (since === undefined) return;
  awaySince.delete(host);
  if (performance.now() - since < SHORTEST_ABSENCE_MS) return;
  for (const listener of [...listeners]) listener();
}

/**
 * Calls when what got lost is worth asking for again: the network has returned, or a host answers that had not for a
 * while. Behind the sign-in page of a WiFi, or while a server rests, the phone never lacks a network.
 */
export function onReconnect(listener: () => void): () => void {
  listeners.add(listener);
  const ignoreNetwork = onlineManager.subscribe((isOnline) => isOnline && listener());
  return () => {
    listeners.delete(listener);
    ignoreNetwork();
  };
}

const networkListeners = new Set<() => void>();

/** Told by the device when it has gone over to another network, or come back to one. */
export function reportNetworkChange(): void {
  for (const listener of [...networkListeners]) listener();
}

/** A line over the former network may have died, and nobody says so. */
export function onNetworkChange(listener: () => void): () => void {
  networkListeners.add(listener);
  return () => void networkListeners.delete(listener);
}

const OWN_TRIES = 4;
const LONGEST_PAUSE_MS = 60_000;

/**
 * For what fails without saying why, as pictures do. It is asked for again when something is back, and a few times by
 * itself: the rest of the line may never have been away.
 */
export function onRetryWorthwhile(failures: number, tryAgain: () => void): () => void {
  const timer =
    failures <= OWN_TRIES ? setTimeout(tryAgain, backoffDelay(failures, LONGEST_PAUSE_MS)) : undefined;
  const stop = onReconnect(tryAgain);
  return () => {
    clearTimeout(timer);
    stop();
  };
}
