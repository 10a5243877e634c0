import { ApiError, TransportError } from '@/core/operations';
import { listEnd, type ServerPages, type ServerQuery, staleness, viewOf } from './serverQuery';

const unreachable = new TransportError('network');
const refused = new ApiError({ status: 500, code: 'DOWN' });
const read = (differences: Partial<ServerQuery> = {}): ServerQuery => ({
  data: undefined,
  error: null,
  isFetching: false,
  isPaused: false,
  refetch() {},
  ...differences,
});

test.each<[string, Partial<ServerQuery>, boolean, string, string | null]>([
  ['that has not begun', {}, false, 'loading', null],
  ['that waits for a network', { isPaused: true }, false, 'offline', null],
  ['that found no server', { error: unreachable }, false, 'offline', null],
  ['that was refused', { error: refused }, false, 'failed', null],
  ['that says there is nothing', { data: [] }, true, 'empty', null],
  [
    'that only has the rows of another one, and none',
    { data: [], isPlaceholderData: true },
    true,
    'loading',
    null,
  ],
  ['whose repeat was refused', { data: [1], error: refused }, false, 'ready', 'failed'],
  ['whose repeat is tried again', { data: [1], error: refused, isFetching: true }, false, 'ready', null],
  [
    'whose repeat finds no server at first',
    { data: [1], isFetching: true, failureReason: unreachable },
    false,
    'ready',
    'offline',
  ],
  ['whose repeat waits for a network', { data: [], isPaused: true }, true, 'empty', 'offline'],
])('a read %s', (_name, differences, isEmpty, state, old) => {
  expect([viewOf(read(differences), isEmpty), staleness(read(differences), true)]).toEqual([state, old]);
});

test('a further page that fails is said under the rows, and not as if the rows were old', () => {
  const pages: ServerPages = {
    ...read({ data: [1], error: refused }),
    hasNextPage: true,
    isFetchingNextPage: false,
    isFetchNextPageError: true,
    fetchNextPage() {},
  };
  expect([listEnd(pages), staleness(pages, true)]).toEqual(['failed', null]);
  expect(listEnd({ ...pages, isFetchingNextPage: true })).toBe('loading');
  expect(listEnd(read({ data: [1] }))).toBeNull();
});
