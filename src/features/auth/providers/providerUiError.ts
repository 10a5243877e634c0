/** What went wrong at a provider's sign-in. The account screens make error codes of these names. */
export type ProviderErrorKind =
  /** The user closed the provider's dialog. Never shown. */
  | 'cancelled'
  | 'platform-unavailable'
  | 'temporarily-unavailable'
  | 'unavailable'
  | 'invalid-proof'
  /** There is an account with this address; it must link the provider first. */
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

/** A kind and the sentence for it, by a code, a status or a failure of the device. */
export type ProviderErrorTable = Record<string, readonly [ProviderErrorKind, string]>;
