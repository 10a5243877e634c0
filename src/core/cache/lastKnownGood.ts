import AsyncStorage from '@react-native-async-storage/async-storage';
import { INVALID, parseResponseData, type ServerOperation } from '@/core/contract/serverOperations';
import { isApiError, isTransportError, OPERATION_DEFINITIONS, type OperationId } from '@/core/operations';
import { OPERATION_IDS } from '@/core/operations/lookup';
import { parseResponse } from '@/core/operations/serverCall';
import type { OperationResult } from '@/core/operations/types';
import { DEVICE_KEYS, type DeviceKey } from '@/core/storage/keys';

const keyOf = (operationId: OperationId): DeviceKey => `${DEVICE_KEYS.publicRecords}:${operationId}`;

/** Operations whose last successful response is stored on the device. */
export const PUBLIC_LKG_OPERATIONS = OPERATION_IDS.filter((id) =>
  OPERATION_DEFINITIONS[id].cacheProfile.endsWith('_lkg'),
);

export interface PublicLkgEntry {
  data: unknown;
  etag: string | null;
  savedAt: number;
}

export interface PublicLkgStore {
  read(operationId: OperationId): Promise<PublicLkgEntry | null>;
  write(operationId: OperationId, entry: PublicLkgEntry): Promise<void>;
  remove(operationId: OperationId): Promise<void>;
}

export class PublicLkgMissError extends Error {
  override readonly name = 'PublicLkgMissError';

  constructor(
    readonly operationId: OperationId,
    detail = 'conditional response has no last-known-good body',
  ) {
    super(`${operationId}: ${detail}`);
  }
}

function parseEntry(text: string): PublicLkgEntry | null {
  try {
    const entry = JSON.parse(text);
    const isEntry =
      'data' in entry &&
      (entry.etag === null || typeof entry.etag === 'string') &&
      Number.isFinite(entry.savedAt);
    return isEntry ? entry : null;
  } catch {
    return null;
  }
}

export function createPublicLkgStore(
  storage: Pick<typeof AsyncStorage, 'getItem' | 'setItem' | 'removeItem'> = AsyncStorage,
): PublicLkgStore {
  return {
    async read(operationId) {
      const text = await storage.getItem(keyOf(operationId)).catch(() => null);
      if (!text) return null;
      const entry = parseEntry(text);
      if (!entry) await storage.removeItem(keyOf(operationId)).catch(() => {});
      return entry;
    },
    write: (operationId, entry) => storage.setItem(keyOf(operationId), JSON.stringify(entry)),
    remove: (operationId) => storage.removeItem(keyOf(operationId)),
  };
}

/** Whether the server is temporarily unavailable. Then the stored record can still be used. */
function isUnavailable(error: unknown): boolean {
  if (isTransportError(error)) return ['network', 'timeout', 'non-json', 'unreadable'].includes(error.kind);
  return isApiError(error) && (error.status === 429 || error.status >= 500);
}

export interface PublicLkgRequest<Value> {
  operationId: ServerOperation;
  store: PublicLkgStore;
  fetch(etag: string | null): Promise<OperationResult>;
  transform?(body: unknown, etag: string | null): Value;
}

/** Fetches a public record. Returns the stored one if it has not changed or the server is unavailable. */
export async function fetchPublicWithLkg<Value = unknown>({
  operationId,
  store,
  fetch,
  transform,
}: PublicLkgRequest<Value>): Promise<Value> {
  const stored = await store.read(operationId);
  // Values that `transform` has returned cannot be validated as records of the server.
  const isValid = transform || parseResponseData(operationId, stored?.data) !== INVALID;
  const validEntry = isValid ? stored : null;
  try {
    const { data, response } = await fetch(validEntry?.etag ?? null);
    if (response.status === 304) {
      if (!validEntry) throw new PublicLkgMissError(operationId);
      return validEntry.data as Value;
    }
    if (data === undefined) {
      throw new PublicLkgMissError(operationId, `response ${response.status} has no body`);
    }
    const etag = response.headers.get('etag');
    const value = transform
      ? transform(data, etag)
      : (parseResponse(operationId, { data, response }) as Value);
    // If the record cannot be stored, for example because the device is full, only the next start has to do without it.
    await store.write(operationId, { data: value, etag, savedAt: Date.now() }).catch(() => {});
    return value;
  } catch (error) {
    if (validEntry && isUnavailable(error)) return validEntry.data as Value;
    throw error;
  }
}
