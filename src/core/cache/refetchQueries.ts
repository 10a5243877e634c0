import type { QueryClient, QueryKey } from '@tanstack/react-query';

/**
 * Marks the queries under these keys as stale, refetches those on the screen, and waits for them. A query that is
 * already loading may miss the latest change, so it is refetched afterwards.
 */
export const refetchQueries = (queryClient: QueryClient, ...keys: QueryKey[]): Promise<unknown> =>
  Promise.all(
    keys.map(async (queryKey) => {
      const isLoading = queryClient.isFetching({ queryKey }) > 0;
      const refetch = () => queryClient.invalidateQueries({ queryKey }, { cancelRefetch: false });
      await refetch();
      if (isLoading) await refetch();
    }),
  );
