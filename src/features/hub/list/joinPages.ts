import { isTemporary } from '@/core/operations';
import type { ServerPages } from '@/ui/state';

/** Whether a list has further rows that can be loaded now. */
export const goesOn = ({ hasNextPage, isFetchNextPageError }: ServerPages): boolean =>
  hasNextPage && !isFetchNextPageError;

/** Whether a list is there, or will not come before something else happens. */
export const hasAnswered = ({ data, error, isPaused }: ServerPages): boolean =>
  data !== undefined || Boolean(error) || isPaused;

/**
 * Several lists of the server as the one that a screen shows. What one of them lacks takes nothing from the others;
 * that there is nothing at all, only all of them together can say.
 */
export function joinPages(queries: readonly ServerPages[], hasRows: boolean): ServerPages {
  const missing = queries.filter(({ data }) => data === undefined);
  const isAnswered = hasRows || missing.length === 0;
  const open = queries.filter(goesOn);
  const reread = queries.filter(({ isFetchNextPageError }) => !isFetchNextPageError);
  const times = queries.flatMap(({ dataUpdatedAt }) => dataUpdatedAt || []);
  const errors = isAnswered
    ? reread.map(({ error }) => error).filter(isTemporary)
    : missing.every(({ error }) => error)
      ? missing.map(({ error }) => error)
      : [];
  return {
    data: isAnswered ? queries : undefined,
    error: errors[0] ?? null,
    failureReason: queries.find(({ failureReason }) => isTemporary(failureReason))?.failureReason,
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

/** Whether a list needs a line of its own: the page speaks for all of them when there is no network. */
export const hasOwnFailure = ({ data, error, isFetchNextPageError }: ServerPages): boolean =>
  !!error && !isFetchNextPageError && (data === undefined || !isTemporary(error));
