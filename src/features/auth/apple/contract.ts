import type { AccountDeletionRequest } from '@/core/contract/records/account';
import type { AuthTokens } from '@/core/contract/records/auth';
import type { AppleCredential } from '@/core/platform/types';

export const REVIEWED_APPLE_AUTH_OPERATION_IDS = Object.freeze({
  signIn: 'signInWithApple',
  list: 'listMyAuthIdentities',
  link: 'linkMyAppleAuthIdentity',
  unlink: 'unlinkMyAppleAuthIdentity',
  deletion: 'createAppleAccountDeletionRequest',
} as const);

export type AppleAuthRole = keyof typeof REVIEWED_APPLE_AUTH_OPERATION_IDS;

const statuses = (success: number[], errors: number[]) =>
  Object.freeze({ success: Object.freeze(success), errors: Object.freeze(errors) });

const WRITE_ERRORS = [401, 403, 409, 422, 429, 502, 503];

/** The statuses that the server may return. The request pipeline turns the errors into an `ApiError`. */
export const REVIEWED_APPLE_AUTH_STATUSES = Object.freeze({
  signIn: statuses([200], [401, 409, 422, 429, 502, 503]),
  list: statuses([200], [401, 429]),
  link: statuses([200, 201], [...WRITE_ERRORS]),
  unlink: statuses([204], [...WRITE_ERRORS]),
  deletion: statuses([200, 201], [...WRITE_ERRORS]),
});

/** The server's response, or our own request, violates the contract. */
export class ReviewedAppleAuthContractError extends Error {
  override readonly name = 'ReviewedAppleAuthContractError';

  constructor(readonly operationId: string) {
    super(`reviewed Apple response did not match ${operationId}`);
  }
}

export interface AppleAuthRequest {
  readonly operationId: string;
  readonly headers: Readonly<Record<string, string>>;
  readonly body?: Readonly<Record<string, unknown>>;
}

export interface AppleAuthResponse {
  status: number;
  data: unknown;
}

export interface AppleAuthTransport {
  execute(request: AppleAuthRequest): Promise<AppleAuthResponse>;
}

/** Whether Apple sign-in is linked to the account, and what can be changed. */
export interface AppleIdentityState {
  linked: boolean;
  canUnlink: boolean;
  /** Apple is the last sign-in method, so it must not be unlinked. */
  finalMethod: boolean;
  passwordEnabled?: boolean;
  linkedAt?: string;
  authorizationState?: 'active' | 'consent_revoked' | 'unknown';
}

export interface AppleIdentityBackend {
  signIn(credential: AppleCredential): Promise<AuthTokens>;
  listIdentity(): Promise<AppleIdentityState>;
  linkIdentity(credential: AppleCredential): Promise<AppleIdentityState>;
  unlinkIdentity(credential: AppleCredential): Promise<AppleIdentityState>;
  createDeletionRequest(credential: AppleCredential): Promise<AccountDeletionRequest>;
}
