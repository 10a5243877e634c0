import type { QueryClient, QueryKey } from '@tanstack/react-query';

/**
 * What the cache holds under these keys counts as old. What is on the screen is read again, and the promise waits for
 * that. A reading that is under way is not cut short, but it began too early to know the news: another one follows.
 */
export const refetchQueries = (queryClient: QueryClient, ...keys: QueryKey[]): Promise<unknown> =>
  Promise.all(
    keys.map(async (queryKey) => {
      const isUnderWay = queryClient.isFetching({ queryKey }) > 0;
      const readAgain = () => queryClient.invalidateQueries({ queryKey }, { cancelRefetch: false });
      await readAgain();
      if (isUnderWay) await readAgain();
    }),
  );
