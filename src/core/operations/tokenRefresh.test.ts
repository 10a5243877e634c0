import { TransportError } from '@/core/contract/callErrors';
import { createTokenRefresh } from './tokenRefresh';
import type { Invoke, InvokeOptions } from './types';

const tokens = { accessToken: 'a', refreshToken: 'next', expiresIn: 900, user: { id: 'lin' } };

test.each([
  ['the first response', 1, { accessToken: 'a' }],
  ['both responses', 9, { kind: 'timeout' }],
])('a token refresh that loses %s ends in time', async (_what, lost, end) => {
  jest.useFakeTimers();
  let requests = 0;
  const invoke = ((_operationId: string, { signal }: InvokeOptions) => {
    requests += 1;
    if (requests > lost) return Promise.resolve({ data: tokens, response: new Response() });
    return new Promise((_, reject) => {
      signal?.addEventListener('abort', () => reject(new TransportError('aborted')));
    });
  }) as Invoke;
  const refresh = createTokenRefresh(invoke)('kept').catch((error) => error);
  await jest.advanceTimersByTimeAsync(lost === 1 ? 15_000 : 60_000);
  expect(await refresh).toMatchObject(end);
  expect(requests).toBe(2);
  jest.useRealTimers();
});
