import { callServer } from '@/core/callServer';
import { needsSameKey } from '@/core/operations';
import { newIdempotencyKey } from '@/core/operations/idempotencyKey';
import { nativeAppleAuthenticationPort } from '@/core/platform/nativeSignIn';

export type WebQrDecision = 'approve' | 'deny';

interface WebQrLogin {
  transactionId: string;
  /** A yes takes a fresh Apple credential. */
  stepUpRequired: boolean;
}

/**
 * Lets a browser in that waits for a yes from this phone, or turns it away. The same decision again is the same request
 * again until the server has said yes or no, so that a lost answer does no harm.
 */
export function createWebQrDecision({ transactionId, stepUpRequired }: WebQrLogin) {
  const requests = new Map<WebQrDecision, Awaited<ReturnType<typeof makeRequest>>>();

  async function makeRequest(decision: WebQrDecision) {
    const asksApple = decision === 'approve' && stepUpRequired;
    const stepUp = asksApple
      ? { provider: 'apple' as const, credential: await nativeAppleAuthenticationPort.authorize('link') }
      : undefined;
    return {
      params: { transactionId },
      body: { confirmationVersion: 'web-qr-login-v1' as const, stepUp },
      key: newIdempotencyKey(),
    };
  }

  return async function decide(decision: WebQrDecision): Promise<void> {
    const request = requests.get(decision) ?? (await makeRequest(decision));
    requests.set(decision, request);
    try {
      await callServer(
        decision === 'approve' ? 'approveWebQrLoginChallenge' : 'denyWebQrLoginChallenge',
        request,
      );
    } catch (error) {
      if (!needsSameKey(error)) requests.delete(decision);
      throw error;
    }
  };
}
