import { callServer } from '@/core/callServer';
import { needsSameKey } from '@/core/operations';
import { newIdempotencyKey } from '@/core/operations/idempotencyKey';
import { nativeAppleAuthenticationPort } from '@/core/platform/nativeSignIn';

export type WebQrDecision = 'approve' | 'deny';

interface WebQrLogin {
  transactionId: string;
  /** Approving requires a new Apple credential. */
  stepUpRequired: boolean;
}

/**
 * Approves or denies a sign-in in a browser. A retry sends the same request with the same idempotency key until the
 * server has given a definite response, so a lost response does no harm.
 */
export function createWebQrDecision({ transactionId, stepUpRequired }: WebQrLogin) {
  const requests = new Map<WebQrDecision, Awaited<ReturnType<typeof createRequest>>>();

  async function createRequest(decision: WebQrDecision) {
    const needsCredential = decision === 'approve' && stepUpRequired;
    const stepUp = needsCredential
      ? { provider: 'apple' as const, credential: await nativeAppleAuthenticationPort.authorize('link') }
      : undefined;
    return {
      params: { transactionId },
      body: { confirmationVersion: 'web-qr-login-v1' as const, stepUp },
      key: newIdempotencyKey(),
    };
  }

  return async function decide(decision: WebQrDecision): Promise<void> {
    const request = requests.get(decision) ?? (await createRequest(decision));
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
