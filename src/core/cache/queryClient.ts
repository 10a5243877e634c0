import { notifyManager, QueryClient, timeoutManager } from '@tanstack/react-query';
import { backgroundTimers } from '@/core/backgroundTimers';
import { isPrivateKey } from './queryKeys';

const DAY_MS = 24 * 60 * 60 * 1000;

/** What is read for a video behind other apps has to reach it there. */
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
        // The roads to the hosts repeat what got lost, and the screens ask again while they are open.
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

const privateEntries = {
  predicate: ({ queryKey }: { queryKey: readonly unknown[] }) => isPrivateKey(queryKey),
};

/** The entries are gone at once; the promise waits for the fetches that were cut short. */
export async function wipePrivateQueries(queryClient: QueryClient): Promise<void> {
  const cancelled = queryClient.cancelQueries(privateEntries);
  queryClient.removeQueries(privateEntries);
  await cancelled;
}

/** What is on the screen is read again at once, the rest when it is next needed. */
export const invalidatePrivateQueries = (queryClient: QueryClient): Promise<void> =>
  queryClient.invalidateQueries(privateEntries);

/** What no screen holds is gone at once. The rest is read again: it may have something half written in it. */
export function clearUserQueries(queryClient: QueryClient): Promise<void> {
  queryClient.removeQueries({ ...privateEntries, type: 'inactive' });
  return invalidatePrivateQueries(queryClient);
}
