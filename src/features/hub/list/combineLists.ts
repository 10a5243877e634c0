import { isTemporary } from '@/core/operations';
import type { ServerPages } from '@/ui/state/serverQuery';

/** Whether more rows can be loaded now. */
export const canLoadMore = ({ hasNextPage, isFetchNextPageError }: ServerPages): boolean =>
  hasNextPage && !isFetchNextPageError;

/** Whether a list has loaded, has failed, or has to wait for the network. */
export const hasResult = ({ data, error, isPaused }: ServerPages): boolean =>
  data !== undefined || Boolean(error) || isPaused;

/**
 * Combines several lists of the server for one screen. If a list fails, the rows of the others stay visible, and the
 * list gets an error line of its own. The screen shows "empty" only when all lists have loaded.
 */
export function combineLists(queries: readonly ServerPages[], hasRows: boolean): ServerPages {
  const missing = queries.filter(({ data }) => data === undefined);
  const isAnswered = hasRows || missing.length === 0;
  const open = queries.filter(canLoadMore);
  const loaded = queries.filter(({ data }) => data !== undefined);
  const refetched = loaded.filter(({ isFetchNextPageError }) => !isFetchNextPageError);
  const times = queries.flatMap(({ dataUpdatedAt }) => dataUpdatedAt || []);
  const errors = isAnswered
    ? refetched.map(({ error }) => error).filter(isTemporary)
    : missing.every(({ error }) => error)
      ? missing.map(({ error }) => error)
      : [];
  return {
    data: isAnswered ? queries : undefined,
    error: errors[0] ?? null,
    failureReason: loaded.find(({ failureReason }) => isTemporary(failureReason))?.failureReason,
    isFetching: queries.some(({ isFetching }) => isFetching),
    isPaused: queries.some(({ isPaused }) => isPaused),
    dataUpdatedAt: times.length > 0 ? Math.min(...times) : 0,
    refetch: (options) => Promise.all(queries.map((query) => query.refetch(options))),
    hasNextPage: queries.some(({ hasNextPage }) => hasNextPage),
    isFetchingNextPage: queries.some(({ isFetchingNextPage }) => isFetchingNextPage),
    isFetchNextPageError:
      open.length === 0 && queries.some(({ isFetchNextPageError }) => isFetchNextPageError),
    fetchNextPage: () => {
      const next = open.length > 0 ? open : queries.filter(({ hasNextPage }) => hasNextPage);
      return Promise.all(next.map((query) => query.fetchNextPage()));
    },
  };
}

/**
 * Whether a list needs its own error line. While the server cannot be reached, the page shows one line for all lists.
 */
export const hasOwnFailure = ({ data, error, isFetchNextPageError }: ServerPages): boolean =>
  !!error && !isFetchNextPageError && (data === undefined || !isTemporary(error));
