import { notifyManager, QueryClient, timeoutManager } from '@tanstack/react-query';
import { backgroundTimers } from '@/core/backgroundTimers';
import { isUserKey } from './queryKeys';

const DAY_MS = 24 * 60 * 60 * 1000;

/** A video in the background needs server data too, and Android stops ordinary timers there. */
const timers = {
  ...backgroundTimers,
  setInterval: (action: () => void, ms: number) => setInterval(action, ms),
  clearInterval: (timer: ReturnType<typeof setInterval> | undefined) => clearInterval(timer),
};

export function createAppQueryClient(): QueryClient {
  timeoutManager.setTimeoutProvider(timers);
  notifyManager.setScheduler((notify) => backgroundTimers.setTimeout(notify, 0));
  return new QueryClient({
    defaultOptions: {
      queries: {
        // The request pipeline retries lost requests, and open screens refetch.
        retry: false,
        staleTime: 30_000,
        gcTime: DAY_MS,
        refetchOnWindowFocus: false,
        refetchOnReconnect: true,
        networkMode: 'online',
      },
      mutations: { retry: false, networkMode: 'always' },
    },
  });
}

const userQueries = {
  predicate: ({ queryKey }: { queryKey: readonly unknown[] }) => isUserKey(queryKey),
};

/** Removes all user data at once. The promise waits until running requests are cancelled. */
export async function removeUserQueries(queryClient: QueryClient): Promise<void> {
  const cancelled = queryClient.cancelQueries(userQueries);
  queryClient.removeQueries(userQueries);
  await cancelled;
}

/** Refetches user data on the screen now, and the rest when it is needed. */
export const invalidateUserQueries = (queryClient: QueryClient): Promise<void> =>
  queryClient.invalidateQueries(userQueries);

/**
 * Removes user data that is not on the screen. Data on the screen is refetched instead, because the user may be typing
 * there.
 */
export function clearUserQueries(queryClient: QueryClient): Promise<void> {
  queryClient.removeQueries({ ...userQueries, type: 'inactive' });
  return invalidateUserQueries(queryClient);
}
