import { callServer } from '@/core/callServer';
import { nativeAppleAuthenticationPort } from '@/core/platform/nativeSignIn';

export interface WebQrLoginDecision {
  transactionId: string;
  decision: 'approve' | 'deny';
  stepUpRequired: boolean;
}

/** Lets a browser in that waits for a yes from this phone, or turns it away. */
export async function decideWebQrLogin({
  transactionId,
  decision,
  stepUpRequired,
}: WebQrLoginDecision): Promise<void> {
  const isApproval = decision === 'approve';
  const stepUp =
    isApproval && stepUpRequired
      ? { provider: 'apple' as const, credential: await nativeAppleAuthenticationPort.authorize('link') }
      : undefined;
  await callServer(isApproval ? 'approveWebQrLoginChallenge' : 'denyWebQrLoginChallenge', {
    params: { transactionId },
    body: { confirmationVersion: 'web-qr-login-v1', stepUp },
  });
}
