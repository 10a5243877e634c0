/** Why a sign-in with a provider failed. The account screens derive error codes from these names. */
export type ProviderErrorKind =
  /** The user closed the provider's dialog. Never shown. */
  | 'cancelled'
  | 'platform-unavailable'
  | 'temporarily-unavailable'
  | 'unavailable'
  | 'invalid-proof'
  /** An account with this email exists. The provider has to be linked to it first. */
  | 'link-required'
  /** The provider's identity belongs to another account. */
  | 'identity-conflict'
  | 'identity-missing'
  | 'idempotency-conflict'
  | 'final-method'
  | 'email-required'
  | 'unauthenticated'
  | 'forbidden'
  | 'conflict'
  | 'rate-limited'
  | 'unknown';

export interface AuthProviderUiError {
  kind: ProviderErrorKind;
  message: string;
  requestId: string | null;
  /** Only for Apple. */
  retryAfterMs?: number | null;
}

/** Maps an error code, a status or a device error to the kind and its message. */
export type ProviderErrorTable = Record<string, readonly [ProviderErrorKind, string]>;
