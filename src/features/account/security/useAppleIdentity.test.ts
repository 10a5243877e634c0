import { act } from 'react';
import { callServer } from '@/core/callServer';
import type { AuthMethods } from '@/core/contract/records/security';
import { AppleAuthenticationFailure } from '@/core/platform/signInPorts';
import { type TestIdentity, testIdentityToken } from '@/core/platform/web/testIdentities';
import { useUserQuery } from '@/core/serverQueries';
import { services } from '@/core/services';
import { startPhone } from '@/testing/phone';
import { renderHook } from '@/testing/renderHook';
import { type AppleIdentity, appleIdentityOf, useAppleIdentity } from './useAppleIdentity';

const GOOGLE = { provider: 'google' } as const;
const APPLE = { provider: 'apple', authorizationState: 'active' } as const;

test.each<[AuthMethods, Partial<AppleIdentity>]>([
  [
    { passwordEnabled: true, identities: [GOOGLE] },
    { isLinked: false, canUnlink: false },
  ],
  [
    { passwordEnabled: true, identities: [GOOGLE, APPLE] },
    { isLinked: true, canUnlink: true },
  ],
  [
    { passwordEnabled: false, identities: [APPLE] },
    { isLinked: true, canUnlink: false },
  ],
  [{ passwordEnabled: true, identities: [{ ...APPLE, unlinkable: false }] }, { canUnlink: false }],
  [
    { passwordEnabled: true, identities: [{ ...APPLE, authorizationState: 'consent_revoked' }] },
    { authorization: 'revoked' },
  ],
  [
    { passwordEnabled: true, identities: [{ ...APPLE, authorizationState: 'odd' }] },
    { authorization: 'unknown' },
  ],
])('the sign-in methods %j result in %j', (methods, identity) => {
  expect(appleIdentityOf(methods)).toMatchObject(identity);
});

test('Apple is linked and unlinked, and a rejected unlink shows the current state', async () => {
  const { server } = await startPhone({ user: 'zhou' });
  let chosen: TestIdentity | null = null;
  const authorize = jest.fn(async () => {
    if (!chosen) throw new AppleAuthenticationFailure('cancelled');
    return { identityToken: testIdentityToken(chosen), authorizationCode: 'code', rawNonce: 'nonce' };
  });
  services().platform.auth.apple = { isAvailable: async () => true, authorize };
  const apple = await renderHook(() => {
    const methods = useUserQuery('listMyAuthMethods', { staleTime: 60_000 });
    return { ...useAppleIdentity(), methods: methods.data?.identities.map(({ provider }) => provider) };
  }, undefined);
  const press = async (action: 'link' | 'unlink', identity: TestIdentity | null) => {
    chosen = identity;
    // The second press comes while the first action is running.
    await act(async () => {
      await Promise.all([apple.result[action](), apple.result[action]()]);
    });
    return apple.settled();
  };
  await apple.until(({ identity }) => identity);

  expect(await press('link', null)).toMatchObject({ failure: null, identity: { isLinked: false } });
  expect(await press('link', 'known')).toMatchObject({
    failure: '这个 Apple 登录已连接到其它账号，不能重复连接。',
    identity: { isLinked: false },
  });
  expect(await press('link', 'unlinked')).toMatchObject({ failure: null, identity: { isLinked: true } });
  expect(await apple.settled()).toMatchObject({ methods: ['apple'] });

  const code = 'AUTHENTICATION_METHOD_REQUIRED';
  await server.fault({ on: 'unlinkMyAppleAuthIdentity', status: 409, code });
  expect(await press('unlink', 'unlinked')).toMatchObject({ failure: null, identity: { isLinked: true } });
  expect(await press('unlink', 'unlinked')).toMatchObject({ failure: null, identity: { isLinked: false } });
  expect((await callServer('listMyAuthIdentities')).identities).toEqual([]);
  expect(authorize).toHaveBeenCalledTimes(5);
});
