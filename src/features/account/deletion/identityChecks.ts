import type { AuthMethods } from '@/core/contract/records/security';

export type Provider = 'apple' | 'google';
export type Proof = 'password' | Provider;

/** The ways in which somebody can prove here and now whose account it is. */
export interface Proofs {
  ways: readonly Proof[];
  /** What the account would need, when there is no way here. */
  missing: readonly Provider[];
}

/** `onDevice`: the providers that can vouch for somebody on this device. Before the methods are known, all may do. */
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
