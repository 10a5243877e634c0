import { ApiError, TransportError } from '@/core/operations';
import { listEnd, type ServerPages, type ServerQuery, staleness, viewOf } from './serverQuery';

const unreachable = new TransportError('network');
const serverError = new ApiError({ status: 500, code: 'DOWN' });
const query = (differences: Partial<ServerQuery> = {}): ServerQuery => ({
  data: undefined,
  error: null,
  isFetching: false,
  isPaused: false,
  refetch() {},
  ...differences,
});

test.each<[string, Partial<ServerQuery>, boolean, string, string | null]>([
  ['that has not started', {}, false, 'loading', null],
  ['without a network', { isPaused: true }, false, 'offline', null],
  ['without a connection to the server', { error: unreachable }, false, 'offline', null],
  ['with a server error', { error: serverError }, false, 'failed', null],
  ['with an empty response', { data: [] }, true, 'empty', null],
  [
    'with the empty placeholder of another query',
    { data: [], isPlaceholderData: true },
    true,
    'loading',
    null,
  ],
  ['whose refetch has failed', { data: [1], error: serverError }, false, 'ready', 'failed'],
  [
    'whose failed refetch is retried',
    { data: [1], error: serverError, isFetching: true },
    false,
    'ready',
    null,
  ],
  [
    'whose refetch cannot reach the server at first',
    { data: [1], isFetching: true, failureReason: unreachable },
    false,
    'ready',
    'offline',
  ],
  ['whose refetch waits for a network', { data: [], isPaused: true }, true, 'empty', 'offline'],
])('a query %s', (_name, differences, isEmpty, state, staleReason) => {
  expect([viewOf(query(differences), isEmpty), staleness(query(differences), true)]).toEqual([
    state,
    staleReason,
  ]);
});

test('an error of the next page is shown below the rows, and does not mark them as stale', () => {
  const pages: ServerPages = {
    ...query({ data: [1], error: serverError }),
    hasNextPage: true,
    isFetchingNextPage: false,
    isFetchNextPageError: true,
    fetchNextPage() {},
  };
  expect([listEnd(pages), staleness(pages, true)]).toEqual(['failed', null]);
  expect(listEnd({ ...pages, isFetchingNextPage: true })).toBe('loading');
  expect(listEnd(query({ data: [1] }))).toBeNull();
});
