import { isTransportError } from '@/core/contract/callErrors';
import type { AuthTokens } from '@/core/contract/records/auth';
import { startTimeout } from '@/core/startTimeout';
import { newIdempotencyKey } from './idempotencyKey';
import { createServerCall } from './serverCall';
import type { Invoke } from './types';

/** A response that takes longer may be lost. */
const SECOND_REQUEST_AFTER_MS = 15_000;

/**
 * Requests new tokens. All requests of the user wait for them, so a second request follows soon when there is no
 * response. The first one stays open: the server may accept the refresh token only once, and then only one of the two
 * responses contains the new tokens.
 */
export const createTokenRefresh =
  (invoke: Invoke) =>
  async (refreshToken: string): Promise<AuthTokens> => {
    const key = newIdempotencyKey();
    const firstRequest = new AbortController();
    const send = (signal?: AbortSignal) =>
      createServerCall(invoke)('refreshToken', { body: { refreshToken }, key, signal });

    const first = send(firstRequest.signal);
    let stopTimer = () => {};
    const slow = new Promise<null>((resolve) => {
      stopTimer = startTimeout(() => resolve(null), SECOND_REQUEST_AFTER_MS);
    });
    const early = await Promise.race([first, slow]).finally(stopTimer);
    if (early) return early;

    try {
      // If the server has accepted both requests, the second response has the valid tokens.
      const tokens = await send();
      firstRequest.abort();
      return tokens;
    } catch (secondError) {
      return await first.catch((firstError) => {
        throw isTransportError(firstError) ? secondError : firstError;
      });
    }
  };
