import { unwrap } from '@/core/operations';
import { newIdempotencyKey } from '@/core/operations/idempotencyKey';
import { nativeAppleAuthenticationPort } from '@/core/platform/nativeSignIn';
import { services } from '@/core/services';

/** Which ways of signing in the server has open. */
export interface AuthCapabilities {
  webQrLogin?: boolean;
  nativeGoogleSignIn?: boolean;
}

/** A login that waits in some browser for a yes from this phone. */
export interface WebQrLoginInspection {
  expiresAt: string;
  browserLabel: string | null;
  approximateLocation: string | null;
  /** Approving takes a fresh Apple credential. */
  stepUpRequired: boolean;
}

export interface WebQrLoginDecision {
  transactionId: string;
  decision: 'approve' | 'deny';
  stepUpRequired: boolean;
}

export async function getAuthCapabilities(): Promise<AuthCapabilities> {
  return unwrap(await services().invoke<AuthCapabilities>('getAuthCapabilities'));
}

export async function inspectWebQrLogin(transactionId: string): Promise<WebQrLoginInspection> {
  return unwrap(
    await services().invoke<WebQrLoginInspection>('inspectWebQrLoginChallenge', {
      params: { path: { transactionId } },
    }),
  );
}

export async function decideWebQrLogin({
  transactionId,
  decision,
  stepUpRequired,
}: WebQrLoginDecision): Promise<void> {
  const isApproval = decision === 'approve';
  const stepUp =
    isApproval && stepUpRequired
      ? { provider: 'apple', credential: await nativeAppleAuthenticationPort.authorize('link') }
      : undefined;
  await services().invoke(isApproval ? 'approveWebQrLoginChallenge' : 'denyWebQrLoginChallenge', {
    params: { path: { transactionId }, header: { 'Idempotency-Key': newIdempotencyKey() } },
    body: { confirmationVersion: 'web-qr-login-v1', stepUp },
  });
}
