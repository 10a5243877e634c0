import { act } from 'react';
import { ApiError, TransportError } from '@/core/operations';
import { renderHook } from '@/testing/renderHook';
import { type ServerQuery, viewOf } from './serverQuery';
import { useBackgroundRetry } from './useBackgroundRetry';

const waitFor = (seconds: number) => act(() => jest.advanceTimersByTimeAsync(seconds * 1000));

test.each<[string, unknown, number[]]>([
  ['after a backoff when the server is unreachable', new TransportError('network'), [6, 11, 21]],
  [
    'at the time that a server in maintenance has given',
    new ApiError({ status: 503, code: 'DOWN', retryAfterMs: 100_000 }),
    [126, 126],
  ],
  [
    'at the time that the server has given after too many requests',
    new ApiError({ status: 429, code: 'RATE_LIMITED', retryAfterMs: 100_000 }),
    [126, 126],
  ],
])('a failed query is retried %s, until it succeeds', async (_name, error, delays) => {
  jest.useFakeTimers();
  const refetch = jest.fn(async () => {});
  const query: ServerQuery = { data: undefined, error, isFetching: false, isPaused: false, refetch };
  const hook = await renderHook((read: ServerQuery) => useBackgroundRetry(read, viewOf(read)), query);
  for (const [tries, seconds] of delays.entries()) {
    await waitFor(seconds * 0.75);
    expect(refetch).toHaveBeenCalledTimes(tries);
    await waitFor(seconds * 0.25);
    expect(refetch).toHaveBeenCalledTimes(tries + 1);
  }
  await hook.update({ ...query, data: 'here', error: null });
  refetch.mockClear();
  await waitFor(600);
  expect(refetch).not.toHaveBeenCalled();
});
