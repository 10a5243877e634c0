import AsyncStorage from '@react-native-async-storage/async-storage';
import { createAsyncStoragePersister } from '@tanstack/query-async-storage-persister';
import type { Query, QueryClient } from '@tanstack/react-query';
import type { PersistedClient, PersistQueryClientOptions } from '@tanstack/react-query-persist-client';
import { INVALID, readAnswer } from '@/core/contract/serverOperations';
import { isRecord } from '@/core/isRecord';
import type { OperationId } from '@/core/operations';
import { DEVICE_KEYS } from '@/core/storage/keys';
import { LONGEST_ROW } from '@/core/storage/readJson';
import { isPrivateKey } from './queryKeys';

export const PERSIST_MAX_AGE_MS = 7 * 24 * 60 * 60 * 1000;
const WRITE_THROTTLE_MS = 1000;

/** All that survives a restart. */
export const PERSIST_ALLOWLIST: readonly OperationId[] = [
  'getProductVersion',
  'getPublicRuntimeConfig',
  'listPublicEbooks',
  'listPublicVideos',
  'getZenMusicPlaylist',
  'getPublicEbookToc',
];

/** The words that somebody has searched for stay out of the device's memory. */
const isSearch = (parameters: unknown): boolean => isRecord(parameters) && parameters.q !== undefined;

export const shouldPersistQuery = ({ queryKey, state }: Pick<Query, 'queryKey' | 'state'>): boolean =>
  !isPrivateKey(queryKey) &&
  PERSIST_ALLOWLIST.includes(queryKey[1] as OperationId) &&
  !isSearch(queryKey[2]) &&
  state.data !== undefined;

type KeptQuery = PersistedClient['clientState']['queries'][number];

/** Enough of a list to begin with. */
const KEPT_PAGES = 3;
const beginningOf = (data: unknown): unknown =>
  isRecord(data) && Array.isArray(data.pages) && Array.isArray(data.pageParams)
    ? {
        ...data,
        pages: data.pages.slice(0, KEPT_PAGES),
        pageParams: data.pageParams.slice(0, KEPT_PAGES),
      }
    : data;

/** What the tabs open with. Every series and every book that somebody looks into is kept beside it, as room allows. */
const isDrawnAtStart = ({ queryKey: [, operationId, parameters] }: KeptQuery): boolean =>
  operationId === 'listPublicVideos'
    ? isRecord(parameters) && parameters.page === 1
    : operationId !== 'getPublicEbookToc';

/** A renewal that has failed takes nothing away from the data before it, nor from their age. */
const asLastGood = (query: KeptQuery): KeptQuery => ({
  ...query,
  state: {
    ...query.state,
    data: beginningOf(query.state.data),
    status: 'success',
    error: null,
    fetchFailureReason: null,
    fetchFailureCount: 0,
  },
});

/** As much of the snapshot as the device can read back: what a start draws, then the latest data. */
function serialize(snapshot: PersistedClient): string {
  const write = (queries: KeptQuery[]) =>
    JSON.stringify({ ...snapshot, clientState: { mutations: [], queries } });
  const queries = snapshot.clientState.queries.map(asLastGood);
  const text = write(queries);
  if (text.length <= LONGEST_ROW) return text;

  let room = LONGEST_ROW;
  const byWeight = queries.sort(
    (a, b) =>
      Number(isDrawnAtStart(b)) - Number(isDrawnAtStart(a)) || b.state.dataUpdatedAt - a.state.dataUpdatedAt,
  );
  return write(
    byWeight.filter((query) => {
      const { length } = JSON.stringify(query);
      const fits = length <= room;
      if (fits) room -= length;
      return fits;
    }),
  );
}

/** The data of one query: an answer, or the pages of a list. */
function readKept(operationId: OperationId, data: unknown): unknown {
  if (!isRecord(data) || !Array.isArray(data.pages)) return readAnswer(operationId, data);
  const pages = data.pages.map((page) => readAnswer(operationId, page));
  return pages.includes(INVALID) ? INVALID : { ...data, pages };
}

/** What the device gives back is read as if the server had sent it just now. */
function deserialize(text: string): PersistedClient {
  const snapshot: PersistedClient = JSON.parse(text);
  const queries = snapshot.clientState.queries.flatMap((query) => {
    const data = readKept(query.queryKey[1] as OperationId, query.state.data);
    // Kept by a clock that ran ahead, it would count as new until that time has come.
    const dataUpdatedAt = query.state.dataUpdatedAt > Date.now() ? 1 : query.state.dataUpdatedAt;
    return data === INVALID ? [] : [{ ...query, state: { ...query.state, data, dataUpdatedAt } }];
  });
  return { ...snapshot, clientState: { mutations: [], queries } };
}

/** A snapshot that was written under another `buster` is thrown away whole. */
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
