import { ApiError, TransportError } from '@/core/operations';
import { createAuthSession } from './authSession';
import { createMemoryTokenStore } from './tokenStore';
import type { AuthTokens } from './types';

const tokensOf = (id: string, refreshToken: string | null = `refresh-${id}`): AuthTokens => ({
  accessToken: `access-${id}`,
  refreshToken,
  expiresIn: 900,
  user: { id, email: `${id}@mail.example`, emailVerified: true },
});

/** A session whose refreshes are answered by the test, one after the other. */
function harness(seed: { refreshToken?: string } = {}) {
  const device = createMemoryTokenStore(seed);
  const answers: { resolve(tokens: AuthTokens): void; reject(error: unknown): void }[] = [];
  const refresh = jest.fn(
    (_token: string) => new Promise<AuthTokens>((resolve, reject) => answers.push({ resolve, reject })),
  );
  const logout = jest.fn(async () => {});
  const onPrincipalChange = jest.fn(async () => {});
  const session = createAuthSession({
    store: device,
    transport: { refresh, logout },
    events: { onPrincipalChange },
  });
  const nextAnswer = async () => {
    while (answers.length === 0) await new Promise(setImmediate);
    return answers.shift() as (typeof answers)[number];
  };
  return { session, device, refresh, logout, onPrincipalChange, nextAnswer };
}

test('a first start makes an install id that later starts keep', async () => {
  const { session, device } = harness();
  expect(() => session.getInstallId()).toThrow('auth session not bootstrapped');
  expect(await session.bootstrap()).toMatchObject({ status: 'anonymous', generation: 0 });
  expect(session.getInstallId()).toMatch(/^install_[A-Za-z0-9]{26}$/);
  expect(await device.getInstallId()).toBe(session.getInstallId());
});

test('a start with a stored token restores the user, and all who ask meanwhile share one refresh', async () => {
  const { session, refresh, onPrincipalChange, nextAnswer } = harness({ refreshToken: 'stored' });
  const started = session.bootstrap();
  const answer = await nextAnswer();
  const others = [session.refreshOnce(), session.refreshOnce()];
  answer.resolve(tokensOf('ann', null));
  expect(await Promise.all(others)).toEqual([true, true]);
  expect(await started).toMatchObject({ status: 'authenticated', userId: 'ann', generation: 1 });
  expect(refresh.mock.calls).toEqual([['stored']]);
  expect(onPrincipalChange.mock.calls).toEqual([[{ previousUserId: null, nextUserId: 'ann' }]]);
});

test.each([
  ['a rejected token', new ApiError({ status: 401, code: 'REFRESH_INVALID' }), 'anonymous', null],
  ['a silent server', new TransportError('timeout'), 'recoverable-offline', 'refresh-ann'],
  [
    'a failing server',
    new ApiError({ status: 503, code: 'UNAVAILABLE' }),
    'recoverable-offline',
    'refresh-ann',
  ],
  ['an odd refusal', new ApiError({ status: 400, code: 'BAD_REQUEST' }), 'authenticated', 'refresh-ann'],
])('%s ends a refresh as it should', async (_name, error, status, kept) => {
  const { session, device, nextAnswer } = harness();
  await session.applyTokens(tokensOf('ann'));
  const refreshed = session.refreshOnce();
  (await nextAnswer()).reject(error);
  expect(await refreshed).toBe(false);
  expect(session.getSnapshot().status).toBe(status);
  expect(await device.getRefreshToken()).toBe(kept);
});

describe('a refresh that began before', () => {
  test.each([
    [
      'succeeds',
      (answer: { resolve(tokens: AuthTokens): void }) => answer.resolve(tokensOf('ann', 'renewed')),
    ],
    [
      'is rejected',
      (answer: { reject(error: unknown): void }) =>
        answer.reject(new ApiError({ status: 401, code: 'REFRESH_INVALID' })),
    ],
  ])('a sign-out or the next sign-in changes neither when it %s', async (_name, settle) => {
    const { session, device, nextAnswer } = harness();
    await session.applyTokens(tokensOf('ann'));

    const first = session.refreshOnce();
    const late = await nextAnswer();
    await session.logout();
    settle(late);
    expect(await first).toBe(false);
    expect(session.getSnapshot()).toMatchObject({ status: 'anonymous', userId: null });
    expect([session.getAccessToken(), await device.getRefreshToken()]).toEqual([null, null]);

    await session.applyTokens(tokensOf('ann'));
    const second = session.refreshOnce();
    const later = await nextAnswer();
    await session.applyTokens(tokensOf('bob'));
    settle(later);
    expect(await second).toBe(false);
    expect(session.getSnapshot()).toMatchObject({ status: 'authenticated', userId: 'bob' });
    expect([session.getAccessToken(), await device.getRefreshToken()]).toEqual(['access-bob', 'refresh-bob']);
  });

  test('a sign-out does not leave its token behind when the device was still writing it', async () => {
    const { session, device, nextAnswer } = harness();
    await session.applyTokens(tokensOf('ann'));
    const write = device.setRefreshToken;
    let finishWriting = () => {};
    device.setRefreshToken = async (token) => {
      await new Promise<void>((resolve) => {
        finishWriting = resolve;
      });
      await write(token);
    };
    const refreshed = session.refreshOnce();
    (await nextAnswer()).resolve(tokensOf('ann', 'renewed'));
    await new Promise(setImmediate);
    const signedOut = session.logout();
    await new Promise(setImmediate);
    finishWriting();
    await signedOut;
    expect(await refreshed).toBe(false);
    expect(session.getSnapshot().status).toBe('anonymous');
    expect(await device.getRefreshToken()).toBeNull();
  });
});

test('a device that cannot keep the token ends the session instead of half keeping it', async () => {
  const { session, device, onPrincipalChange } = harness();
  await session.applyTokens(tokensOf('ann'));
  device.failWrites = true;
  await expect(session.applyTokens(tokensOf('bob'))).rejects.toThrow(
    'secure storage write failed; session cleared',
  );
  expect(session.getSnapshot()).toMatchObject({ status: 'anonymous', userId: null });
  expect(onPrincipalChange).toHaveBeenLastCalledWith({ previousUserId: 'ann', nextUserId: null });
});
