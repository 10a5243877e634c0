import type { Query, QueryClient } from '@tanstack/react-query';

/** Restarts the queries on the screen that have no data yet, because their requests seem to be lost. */
export async function restartPendingQueries(queryClient: QueryClient): Promise<void> {
  const isPending = ({ state }: Query) => state.data === undefined && state.fetchStatus === 'fetching';
  const pending = queryClient.getQueryCache().findAll({ type: 'active', predicate: isPending });
  const filter = { predicate: (query: Query) => pending.includes(query) };
  await queryClient.cancelQueries(filter);
  await queryClient.refetchQueries(filter);
}
