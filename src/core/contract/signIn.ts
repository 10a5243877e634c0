export const AUTH_PROVIDERS = ['apple', 'google'] as const;

/** A user can withdraw consent for a linked account at the provider. */
export const AUTH_PROVIDER_AUTHORIZATION_STATES = ['active', 'consent_revoked'] as const;
export const APPLE_AUTHORIZATION_STATES = AUTH_PROVIDER_AUTHORIZATION_STATES;
