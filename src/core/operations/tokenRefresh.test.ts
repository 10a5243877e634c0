import { TransportError } from '@/core/contract/callErrors';
import { createTokenRefresh } from './tokenRefresh';
import type { Invoke, InvokeOptions } from './types';

const tokens = { accessToken: 'a', refreshToken: 'next', expiresIn: 900, user: { id: 'lin' } };

test.each([
  ['one request for new tokens', 1, { accessToken: 'a' }],
  ['every one', 9, { kind: 'timeout' }],
])('a line that swallows %s holds up nobody for longer than it must', async (_what, swallowed, end) => {
  jest.useFakeTimers();
  let asked = 0;
  const invoke = ((_operationId: string, { signal }: InvokeOptions) => {
    asked += 1;
    if (asked > swallowed) return Promise.resolve({ data: tokens, response: new Response() });
    return new Promise((_, reject) => {
      signal?.addEventListener('abort', () => reject(new TransportError('aborted')));
    });
  }) as Invoke;
  const renewal = createTokenRefresh(invoke)('kept').catch((error) => error);
  await jest.advanceTimersByTimeAsync(swallowed === 1 ? 15_000 : 60_000);
  expect(await renewal).toMatchObject(end);
  expect(asked).toBe(2);
  jest.useRealTimers();
});
