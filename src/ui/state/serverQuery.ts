import { isGone, isResting, isUnreachable } from '@/core/operations';

/** What a screen needs to know of a read; every query of the cache is one. */
export interface ServerQuery<Data = unknown> {
  data: Data | undefined;
  error: unknown;
  /** What went wrong in the read that is still under way. */
  failureReason?: unknown;
  isFetching: boolean;
  /** The read waits for a network. */
  isPaused: boolean;
  /** The data is that of another read, and only holds its place. */
  isPlaceholderData?: boolean;
  /** Epoch milliseconds. */
  dataUpdatedAt?: number;
  isEnabled?: boolean;
  /** With `cancelRefetch: false` it joins a read that is under way. */
  refetch: (options?: { cancelRefetch?: boolean }) => unknown;
}

/** A list that comes page by page. */
export interface ServerPages<Data = unknown> extends ServerQuery<Data> {
  hasNextPage: boolean;
  isFetchingNextPage: boolean;
  isFetchNextPageError: boolean;
  fetchNextPage: () => unknown;
}

/** "away": the server has answered that it does not serve now. */
export type ServerState = 'loading' | 'offline' | 'away' | 'failed' | 'empty' | 'ready';

const failureOf = (error: unknown) =>
  isUnreachable(error) ? 'offline' : isResting(error) ? 'away' : 'failed';

/** Only an answer can say that there is nothing, and what was read once outlives every later failure. */
export function viewOf(
  { data, error, isPaused, isPlaceholderData = false }: ServerQuery,
  isEmpty = false,
): ServerState {
  if (data !== undefined) {
    if (!isEmpty) return 'ready';
    return isPlaceholderData ? 'loading' : 'empty';
  }
  if (isPaused) return 'offline';
  return error ? failureOf(error) : 'loading';
}

/** A record that the server has taken back is not shown from memory either. */
export const withoutDeletedRecord = <Query extends Pick<ServerQuery, 'data' | 'error'>>(
  query: Query,
): Query => (isGone(query.error) ? { ...query, data: undefined } : query);

/** Why what is shown may be old. A new read counts as good until something goes wrong in it. */
export function staleness(
  query: ServerQuery & Partial<ServerPages>,
  isOnline: boolean,
): 'offline' | 'away' | 'failed' | null {
  if (query.data === undefined) return null;
  if (query.isPaused || !isOnline) return 'offline';
  if (query.isFetchNextPageError || query.isFetchingNextPage) return null;
  const reason = query.isFetching ? query.failureReason : query.error;
  return reason ? failureOf(reason) : null;
}

/** What is said then. */
export const STALE_WORDS = {
  offline: '离线 · 显示的是最近内容',
  away: '服务暂时不可用，显示的是最近内容',
  failed: '刷新失败，显示的是最近内容',
};

/** What stands under the rows that are loaded. */
export function listEnd(
  query: ServerQuery & Partial<ServerPages>,
): 'loading' | 'failed' | 'more' | 'end' | null {
  if (query.hasNextPage === undefined || query.data === undefined) return null;
  if (query.isFetchingNextPage) return 'loading';
  if (query.isFetchNextPageError) return 'failed';
  return query.hasNextPage ? 'more' : 'end';
}
