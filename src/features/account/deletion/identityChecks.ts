import type { AuthMethods } from '@/core/contract/records/security';

export type Provider = 'apple' | 'google';
export type IdentityCheck = 'password' | Provider;

/** How the user can confirm their identity on this device. */
export interface IdentityChecks {
  available: readonly IdentityCheck[];
  /** The providers with which the user can confirm their identity on another device, when `available` is empty. */
  missing: readonly Provider[];
}

/**
 * `onDevice` lists the providers that work on this device. Until the account's sign-in methods are loaded, all of them
 * are offered.
 */
export function identityChecksFor(
  methods: Pick<AuthMethods, 'passwordEnabled' | 'identities'> | undefined,
  onDevice: readonly Provider[],
): IdentityChecks {
  if (!methods) return { available: ['password', ...onDevice], missing: [] };
  const linked = methods.identities.map(({ provider }) => provider);
  const providers = onDevice.filter((provider) => linked.includes(provider));
  const available = methods.passwordEnabled ? (['password', ...providers] as const) : providers;
  return { available, missing: available.length > 0 ? [] : linked };
}
