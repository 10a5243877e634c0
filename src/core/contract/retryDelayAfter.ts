import { backoffDelay } from '@/core/backoffDelay';
import { isApiError, isTransportError } from '@/core/contract/callErrors';

const MIN_DELAY_MS = 5_000;

/**
 * The delay before the next retry, where `error` was the last of `failures` failures in a row. If the server has
 * responded, its own delay applies, with a random addition so that not all phones retry at the same moment.
 */
export function retryDelayAfter(
  error: unknown,
  failures: number,
  maxMs: number,
  random = Math.random,
): number {
  const delay = backoffDelay(failures, maxMs);
  const hasResponse = (isApiError(error) || isTransportError(error)) && error.status !== null;
  return hasResponse ? Math.max(error.retryAfterMs ?? delay, MIN_DELAY_MS) * (1 + random() / 4) : delay;
}
