export const AUTH_PROVIDERS = ['apple', 'google'] as const;

/** A person can withdraw, at the provider, the consent that a linked identity rests on. */
export const AUTH_PROVIDER_AUTHORIZATION_STATES = ['active', 'consent_revoked'] as const;
export const APPLE_AUTHORIZATION_STATES = AUTH_PROVIDER_AUTHORIZATION_STATES;
