import type { Query, QueryClient } from '@tanstack/react-query';

/** Asks again for everything that is still waited for, when the first question seems to have got lost. */
export async function restartPendingQueries(queryClient: QueryClient): Promise<void> {
  const isWaiting = ({ state }: Query) => state.data === undefined && state.fetchStatus === 'fetching';
  const waiting = queryClient.getQueryCache().findAll({ type: 'active', predicate: isWaiting });
  const these = { predicate: (query: Query) => waiting.includes(query) };
  await queryClient.cancelQueries(these);
  await queryClient.refetchQueries(these);
}
