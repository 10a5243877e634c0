import AsyncStorage from '@react-native-async-storage/async-storage';
import { createAsyncStoragePersister } from '@tanstack/query-async-storage-persister';
import type { Query, QueryClient } from '@tanstack/react-query';
import type { PersistQueryClientOptions } from '@tanstack/react-query-persist-client';
import type { OperationId } from '@/core/operations';
import { DEVICE_KEYS } from '@/core/storage/keys';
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

export const shouldPersistQuery = ({ queryKey, state }: Pick<Query, 'queryKey' | 'state'>): boolean =>
  !isPrivateKey(queryKey) &&
  PERSIST_ALLOWLIST.includes(queryKey[1] as OperationId) &&
  state.status === 'success';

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
    }),
    dehydrateOptions: { shouldDehydrateQuery: shouldPersistQuery, shouldDehydrateMutation: () => false },
  };
}
