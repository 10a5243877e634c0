import { createAppQueryClient } from '@/core/cache/queryClient';
import { queryKeys } from '@/core/cache/queryKeys';
import type { Services } from '@/core/services';
import { persistQueryCache, restoreQueryCache } from './queryCache';

test('the next start restores the latest data, also after a very short run', async () => {
  jest.useFakeTimers();
  const config = { profile: 'production', contractsVersion: '1', buildId: '1' } as Services['config'];
  const key = queryKeys.public('getPublicRuntimeConfig');

  const atNextStart = async () => {
    const next = createAppQueryClient();
    await restoreQueryCache({ config, queryClient: next });
    const data = next.getQueryData(key);
    next.clear();
    return data;
  };

  const queryClient = createAppQueryClient();
  const stop = persistQueryCache({ config, queryClient });
  queryClient.setQueryData(key, ['policy']);
  await jest.advanceTimersByTimeAsync(100);
  expect(await atNextStart()).toEqual(['policy']);
  queryClient.setQueryData(key, ['another']);
  await jest.advanceTimersByTimeAsync(2_000);
  expect(await atNextStart()).toEqual(['another']);
  stop();
  queryClient.clear();
  jest.useRealTimers();
});
