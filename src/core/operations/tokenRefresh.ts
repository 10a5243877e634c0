import { TransportError } from '@/core/contract/callErrors';
import type { AuthTokens } from '@/core/contract/records/auth';
import { mergeSignals } from './dispatch';
import { createServerCall } from './serverCall';
import type { Invoke } from './types';

/** How long each request for new tokens may wait for its answer. */
const LIMITS_MS = [15_000, 45_000];

/**
 * Asks for the next tokens. Everything of a person's own waits for them, so that a request which the line has swallowed
 * is soon given up for another one.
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
