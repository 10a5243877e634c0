import { act } from 'react-test-renderer';
import { renderHook } from '@/testing/renderHook';
import type { ServerQuery } from './serverQuery';
import { useQuietRetry } from './useQuietRetry';

const waitLong = () => act(() => jest.advanceTimersByTimeAsync(60_000));

test('a read that found no server is tried again until one answers', async () => {
  jest.useFakeTimers();
  const refetch = jest.fn(async () => {});
  const query: ServerQuery = { data: undefined, error: null, isFetching: false, isPaused: false, refetch };
  const hook = await renderHook(
    ({ isOutOfReach }: { isOutOfReach: boolean }) => useQuietRetry(query, isOutOfReach),
    { isOutOfReach: true },
  );
  await waitLong();
  expect(refetch.mock.calls.length).toBeGreaterThan(1);

  await hook.update({ isOutOfReach: false });
  refetch.mockClear();
  await waitLong();
  expect(refetch).not.toHaveBeenCalled();
});
