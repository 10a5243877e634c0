import { createAppQueryClient } from '@/core/cache/queryClient';
import { queryKeys } from '@/core/cache/queryKeys';
import type { Services } from '@/core/services';
import { keepQueryCache, restoreQueryCache } from './queryCache';

test('whoever only looks in finds at the next start what they have seen', async () => {
  jest.useFakeTimers();
  const config = { profile: 'production', contractsVersion: '1', buildId: '1' } as Services['config'];
  const key = queryKeys.public('getPublicRuntimeConfig');

  const queryClient = createAppQueryClient();
  const stop = keepQueryCache({ config, queryClient });
  queryClient.setQueryData(key, ['policy']);
  await jest.advanceTimersByTimeAsync(100);
  stop();
  queryClient.clear();

  const next = createAppQueryClient();
  await restoreQueryCache({ config, queryClient: next });
  expect(next.getQueryData(key)).toEqual(['policy']);
  next.clear();
  jest.useRealTimers();
});
