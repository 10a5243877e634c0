import { backoffDelay } from '@/core/backoffDelay';
import { isApiError, isTransportError } from '@/core/contract/callErrors';

const SHORTEST_MS = 5_000;

/**
 * How long to wait after so many failures in a row, of which this was the last. A server that has answered is
 * asked when it said, and not by all phones at the same moment.
 */
export function retryDelayAfter(
  error: unknown,
  failures: number,
  longestMs: number,
  random = Math.random,
): number {
  const pause = backoffDelay(failures, longestMs);
  const isAnswer = (isApiError(error) || isTransportError(error)) && error.status !== null;
  return isAnswer ? Math.max(error.retryAfterMs ?? pause, SHORTEST_MS) * (1 + random() / 4) : pause;
}
