import { callServer } from '@/core/callServer';
import type { AuthMethods } from '@/core/contract/records/security';
import { services } from '@/core/services';

/** How Apple stands to an account. */
export interface AppleIdentity {
  linked: boolean;
  /** False while it is the only way into the account. */
  canUnlink: boolean;
  /** What Apple itself says of it. */
  authorization: 'active' | 'consent_revoked' | 'unknown';
}

const UNLINKED: AppleIdentity = { linked: false, canUnlink: false, authorization: 'unknown' };

export function appleIdentityIn({ passwordEnabled, identities }: AuthMethods): AppleIdentity {
  const apple = identities.find(({ provider }) => provider === 'apple');
  if (!apple) return UNLINKED;
  const { unlinkable = passwordEnabled, authorizationState: state } = apple;
  const authorization = state === 'active' || state === 'consent_revoked' ? state : 'unknown';
  return { linked: true, canUnlink: unlinkable, authorization };
}

const prove = (purpose: 'link' | 'unlink') => services().platform.auth.apple.authorize(purpose);

export const readAppleIdentity = async () => appleIdentityIn(await callServer('listMyAuthIdentities'));

export const linkApple = async () =>
  appleIdentityIn(await callServer('linkMyAppleAuthIdentity', { body: await prove('link') }));

export async function unlinkApple(): Promise<AppleIdentity> {
  await callServer('unlinkMyAppleAuthIdentity', { body: await prove('unlink') });
  return UNLINKED;
}
