import { TransportError } from '@/core/contract/callErrors';
import type { AuthTokens } from '@/core/contract/records/auth';
import { mergeSignals } from './dispatch';
import { createServerCall } from './serverCall';
import type { Invoke } from './types';

/** The timeout of each attempt. */
const LIMITS_MS = [15_000, 45_000];

/**
 * Requests new tokens. All requests of the user wait for them, so the first attempt has a short timeout: if its
 * response is lost, the second one follows soon.
 */
export const createTokenRefresh =
  (invoke: Invoke) =>
  async (refreshToken: string): Promise<AuthTokens> => {
    for (const limitMs of LIMITS_MS) {
      const { signal, timedOut, cleanup } = mergeSignals(null, limitMs);
      try {
        return await createServerCall(invoke)('refreshToken', { body: { refreshToken }, signal });
      } catch (error) {
        if (!timedOut()) throw error;
      } finally {
        cleanup();
      }
    }
    throw new TransportError('timeout', { operationId: 'refreshToken' });
  };
