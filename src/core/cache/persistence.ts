import AsyncStorage from '@react-native-async-storage/async-storage';
import { createAsyncStoragePersister } from '@tanstack/query-async-storage-persister';
import type { Query, QueryClient } from '@tanstack/react-query';
import type { PersistedClient, PersistQueryClientOptions } from '@tanstack/react-query-persist-client';
import { INVALID, parseResponseData } from '@/core/contract/serverOperations';
import { isRecord } from '@/core/isRecord';
import type { OperationId } from '@/core/operations';
import { DEVICE_KEYS } from '@/core/storage/keys';
import { MAX_ROW_LENGTH } from '@/core/storage/readJson';
import { isUserKey } from './queryKeys';

export const PERSIST_MAX_AGE_MS = 7 * 24 * 60 * 60 * 1000;
const WRITE_THROTTLE_MS = 1000;

/** Operations whose data survives a restart. */
export const PERSIST_ALLOWLIST: readonly OperationId[] = [
  'getProductVersion',
  'getPublicRuntimeConfig',
  'listPublicEbooks',
  'listPublicVideos',
  'getZenMusicPlaylist',
  'getPublicEbookToc',
];

/** What a user has searched for is not stored on the device. */
const isSearch = (parameters: unknown): boolean => isRecord(parameters) && parameters.q !== undefined;

export const shouldPersistQuery = ({ queryKey, state }: Pick<Query, 'queryKey' | 'state'>): boolean =>
  !isUserKey(queryKey) &&
  PERSIST_ALLOWLIST.includes(queryKey[1] as OperationId) &&
  !isSearch(queryKey[2]) &&
  state.data !== undefined;

type StoredQuery = PersistedClient['clientState']['queries'][number];

/** The start of the app needs no more pages of a list. */
const MAX_STORED_PAGES = 3;
const firstPagesOf = (data: unknown): unknown =>
  isRecord(data) && Array.isArray(data.pages) && Array.isArray(data.pageParams)
    ? {
        ...data,
        pages: data.pages.slice(0, MAX_STORED_PAGES),
        pageParams: data.pageParams.slice(0, MAX_STORED_PAGES),
      }
    : data;

/** Lists of a single series and tables of contents are not needed at the start. They are stored if there is room. */
const isNeededAtStart = ({ queryKey: [, operationId, parameters] }: StoredQuery): boolean =>
  operationId === 'listPublicVideos'
    ? isRecord(parameters) && parameters.page === 1
    : operationId !== 'getPublicEbookToc';

/** After a failed refetch, the data from before is stored as valid, with its old date. */
const asLastGood = (query: StoredQuery): StoredQuery => ({
  ...query,
  state: {
    ...query.state,
    data: firstPagesOf(query.state.data),
    status: 'success',
    error: null,
    fetchFailureReason: null,
    fetchFailureCount: 0,
  },
});

/** The device can read back only a limited size. Data for the start of the app comes first, then the latest data. */
function serialize(snapshot: PersistedClient): string {
  const write = (queries: StoredQuery[]) =>
    JSON.stringify({ ...snapshot, clientState: { mutations: [], queries } });
  const queries = snapshot.clientState.queries.map(asLastGood);
  const text = write(queries);
  if (text.length <= MAX_ROW_LENGTH) return text;

  let room = MAX_ROW_LENGTH;
  const byPriority = queries.sort(
    (a, b) =>
      Number(isNeededAtStart(b)) - Number(isNeededAtStart(a)) ||
      b.state.dataUpdatedAt - a.state.dataUpdatedAt,
  );
  return write(
    byPriority.filter((query) => {
      const { length } = JSON.stringify(query);
      const fits = length <= room;
      if (fits) room -= length;
      return fits;
    }),
  );
}

/** Validates the data of a query: a single response, or the pages of a list. */
function readStored(operationId: OperationId, data: unknown): unknown {
  if (!isRecord(data) || !Array.isArray(data.pages)) return parseResponseData(operationId, data);
  const pages = data.pages.map((page) => parseResponseData(operationId, page));
  return pages.includes(INVALID) ? INVALID : { ...data, pages };
}

/** Stored data is validated like a new response. */
function deserialize(text: string): PersistedClient {
  const snapshot: PersistedClient = JSON.parse(text);
  const queries = snapshot.clientState.queries.flatMap((query) => {
    const data = readStored(query.queryKey[1] as OperationId, query.state.data);
    // The device's clock was ahead when the data was stored. Mark it as old, or it would count as fresh until that
    // date.
    const dataUpdatedAt = query.state.dataUpdatedAt > Date.now() ? 1 : query.state.dataUpdatedAt;
    return data === INVALID ? [] : [{ ...query, state: { ...query.state, data, dataUpdatedAt } }];
  });
  return { ...snapshot, clientState: { mutations: [], queries } };
}

/** Stored data with another `buster` is discarded. */
export function createPersistOptions(queryClient: QueryClient, buster: string): PersistQueryClientOptions {
  return {
    queryClient,
    buster,
    maxAge: PERSIST_MAX_AGE_MS,
    persister: createAsyncStoragePersister({
      storage: AsyncStorage,
      key: DEVICE_KEYS.queryCache,
      throttleTime: WRITE_THROTTLE_MS,
      serialize,
      deserialize,
    }),
    dehydrateOptions: { shouldDehydrateQuery: shouldPersistQuery, shouldDehydrateMutation: () => false },
  };
}
