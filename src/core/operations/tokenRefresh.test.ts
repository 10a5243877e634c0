import { ApiError, TransportError } from '@/core/contract/callErrors';
import { createTokenRefresh } from './tokenRefresh';
import type { Invoke } from './types';

const rejected = new ApiError({ status: 401, code: 'REFRESH_INVALID' });
const lost = new TransportError('timeout');

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/** When each request ends, in seconds after the start, and how. */
type End = [seconds: number, outcome: 'tokens' | Error];

test.each<[string, End, End | null, unknown, sleepMs?: number]>([
  ['a fast response is enough', [14, 'tokens'], null, 'first'],
  ['a response has been waiting while the phone slept', [16, 'tokens'], null, 'first', 60_000],
  ['a fast rejection is final', [14, rejected], null, rejected],
  ['the second response may come first', [60, lost], [16, 'tokens'], 'second'],
  ['the second tokens may have replaced the first ones', [20, 'tokens'], [25, 'tokens'], 'second'],
  ['the server has accepted only the first request', [30, 'tokens'], [16, rejected], 'first'],
  ['the server has accepted only the second request', [16, rejected], [30, 'tokens'], 'second'],
  ['the second response is lost', [20, 'tokens'], [75, lost], 'first'],
  ['the first response is lost, and the token was used', [60, lost], [16, rejected], rejected],
  ['both responses are lost', [60, lost], [75, lost], lost],
])('a token refresh where %s', async (_name, first, second, expected, sleepMs = 0) => {
  const ends = [first, second];
  const invoke = jest.fn(async () => {
    const startedAt = performance.now();
    const name = startedAt === beganAt ? 'first' : 'second';
    const [seconds, outcome] = ends.shift() as End;
    await new Promise((resolve) => setTimeout(resolve, beganAt + seconds * 1000 - startedAt));
    if (outcome !== 'tokens') throw outcome;
    return { data: { accessToken: name, refreshToken: 'next', expiresIn: 900 }, response: new Response() };
  });
  const beganAt = performance.now();
  const refresh = createTokenRefresh(invoke as Invoke)('stored').then(
    ({ accessToken }) => accessToken,
    (error) => error,
  );
  jest.setSystemTime(Date.now() + sleepMs);
  await jest.advanceTimersByTimeAsync(75_000);
  expect(await refresh).toBe(expected);
  expect(ends).toEqual(second ? [] : [null]);
});
