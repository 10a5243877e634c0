import type { AuthMethods } from '@/core/contract/records/security';

export type Provider = 'apple' | 'google';
export type Proof = 'password' | Provider;

/** How the user can confirm their identity on this device. */
export interface Proofs {
  ways: readonly Proof[];
  /** The linked providers, when none of the checks is available here. */
  missing: readonly Provider[];
}

/**
 * `onDevice` lists the providers that work on this device. Until the account's sign-in methods are loaded, all of them
 * are offered.
 */
export function identityChecksFor(
  methods: Pick<AuthMethods, 'passwordEnabled' | 'identities'> | undefined,
  onDevice: readonly Provider[],
): Proofs {
  if (!methods) return { ways: ['password', ...onDevice], missing: [] };
  const linked = methods.identities.map(({ provider }) => provider);
  const providers = onDevice.filter((provider) => linked.includes(provider));
  const ways = methods.passwordEnabled ? (['password', ...providers] as const) : providers;
  return { ways, missing: ways.length > 0 ? [] : linked };
}
