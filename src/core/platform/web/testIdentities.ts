/**
 * Test identities for the sign-in with Google and Apple in local development. The local backend knows them by the same
 * IDs.
 */
export const TEST_IDENTITIES = {
  new: '新用户',
  known: '已绑定的用户',
  unlinked: '邮箱已有账号，尚未绑定',
  rejected: '凭证会被服务器拒绝',
} as const;

export type TestIdentity = keyof typeof TEST_IDENTITIES;

const PREFIX = 'test-identity:';

/** Replaces the signed token of Google or Apple. */
export const testIdentityToken = (identity: TestIdentity): string => PREFIX + identity;

export function identityOfToken(proof: unknown): TestIdentity | null {
  const identity = typeof proof === 'string' && proof.startsWith(PREFIX) ? proof.slice(PREFIX.length) : '';
  return Object.hasOwn(TEST_IDENTITIES, identity) ? (identity as TestIdentity) : null;
}
