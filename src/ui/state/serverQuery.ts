import { isNotFound, isServerUnavailable, isUnreachable } from '@/core/operations';

/** What a screen needs to know of a query. The results of React Query have this form. */
export interface ServerQuery<Data = unknown> {
  data: Data | undefined;
  error: unknown;
  /** The latest error of a request that is still being retried. */
  failureReason?: unknown;
  isFetching: boolean;
  /** The request waits for a network. */
  isPaused: boolean;
  /** The data belongs to another query, and is shown until this one has loaded. */
  isPlaceholderData?: boolean;
  /** Epoch milliseconds. */
  dataUpdatedAt?: number;
  /** When an active screen refetches the data. After a minute by default. */
  staleAfterMs?: number;
  isEnabled?: boolean;
  /** With `cancelRefetch: false`, a running request continues instead of starting again. */
  refetch: (options?: { cancelRefetch?: boolean }) => unknown;
}

export interface ServerPages<Data = unknown> extends ServerQuery<Data> {
  hasNextPage: boolean;
  isFetchingNextPage: boolean;
  isFetchNextPageError: boolean;
  fetchNextPage: () => unknown;
}

/** "maintenance": the server is temporarily unavailable, and has said so. */
export type ServerState = 'loading' | 'offline' | 'maintenance' | 'failed' | 'empty' | 'ready';

const failureOf = (error: unknown) =>
  isUnreachable(error) ? 'offline' : isServerUnavailable(error) ? 'maintenance' : 'failed';

/** Only a response can make a list "empty". Loaded data is still shown after later errors. */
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

/** Hides the cached data of a record that was deleted on the server. */
export const withoutDeletedRecord = <Query extends Pick<ServerQuery, 'data' | 'error'>>(
  query: Query,
): Query => (isNotFound(query.error) ? { ...query, data: undefined } : query);

/** Returns why the shown data may be stale. During a refetch, only an error of that refetch counts. */
export function staleness(
  query: ServerQuery & Partial<ServerPages>,
  isOnline: boolean,
): 'offline' | 'maintenance' | 'failed' | null {
  if (query.data === undefined) return null;
  if (query.isPaused || !isOnline) return 'offline';
  if (query.isFetchNextPageError || query.isFetchingNextPage) return null;
  const reason = query.isFetching ? query.failureReason : query.error;
  return reason ? failureOf(reason) : null;
}

/** The texts for these reasons. */
export const STALE_TEXTS = {
  offline: '离线 · 显示的是最近内容',
  maintenance: '服务暂时不可用，显示的是最近内容',
  failed: '刷新失败，显示的是最近内容',
};

/** Returns what to show below the loaded rows. */
export function listEnd(
  query: ServerQuery & Partial<ServerPages>,
): 'loading' | 'failed' | 'more' | 'end' | null {
  if (query.hasNextPage === undefined || query.data === undefined) return null;
  if (query.isFetchingNextPage) return 'loading';
  if (query.isFetchNextPageError) return 'failed';
  return query.hasNextPage ? 'more' : 'end';
}
