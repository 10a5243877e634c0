import AsyncStorage from '@react-native-async-storage/async-storage';
import { ApiError, TransportError } from '@/core/operations';
import type { OperationResult } from '@/core/operations/types';
import { createPublicLkgStore, fetchPublicWithLkg } from './lastKnownGood';

const operationId = 'getPublicRuntimeConfig';
const store = createPublicLkgStore();
const kept = { data: 'kept', etag: '"v1"', savedAt: 1 };

const respond =
  (status: number, data?: unknown, headers?: HeadersInit) => async (): Promise<OperationResult> => ({
    data,
    response: new Response(null, { status, headers }),
  });
const failure = (error: Error) => async () => {
  throw error;
};

beforeEach(() => AsyncStorage.clear());

test('a new response is transformed and stored with its ETag', async () => {
  const fetch = jest.fn(respond(200, 'new', { etag: '"v2"' }));
  await store.write(operationId, kept);
  const transform = (body: unknown, etag: string | null) => `${body} ${etag}`;
  expect(await fetchPublicWithLkg({ operationId, store, fetch, transform })).toBe('new "v2"');
  expect(fetch).toHaveBeenCalledWith('"v1"');
  expect(await store.read(operationId)).toMatchObject({ data: 'new "v2"', etag: '"v2"' });
});

test('a new response is returned even if the device cannot store it', async () => {
  const full = { ...store, write: () => Promise.reject(new Error('no room')) };
  expect(
    await fetchPublicWithLkg({ operationId, store: full, fetch: respond(200, 'new'), transform: String }),
  ).toBe('new');
});

test.each<[string, () => Promise<OperationResult>, string]>([
  ['gets a 304', respond(304), 'conditional response has no last-known-good body'],
  ['is offline', failure(new TransportError('network')), 'transport network'],
  ['gets a server error', failure(new ApiError({ status: 503, code: 'DOWN' })), 'DOWN (503)'],
])('the stored record is returned when the app %s', async (_name, fetch, withoutIt) => {
  await expect(fetchPublicWithLkg({ operationId, store, fetch })).rejects.toThrow(withoutIt);
  await store.write(operationId, kept);
  expect(await fetchPublicWithLkg({ operationId, store, fetch })).toBe('kept');
  expect(await store.read(operationId)).toEqual(kept);
});

test.each([
  ['a rejection', failure(new ApiError({ status: 404, code: 'NOT_FOUND' })), 'NOT_FOUND (404)'],
  ['an abort', failure(new TransportError('aborted')), 'transport aborted'],
  ['an empty response', respond(200), 'getPublicRuntimeConfig: response 200 has no body'],
])('%s is passed on although a record is stored', async (_name, fetch, message) => {
  await store.write(operationId, kept);
  await expect(fetchPublicWithLkg({ operationId, store, fetch })).rejects.toThrow(message);
});

test.each(['null', 'half a {', '{"data":1,"etag":null,"savedAt":"today"}'])(
  'an invalid stored text (%s) is deleted',
  async (text) => {
    const key = 'quillspire.public-lkg.v1:getPublicRuntimeConfig';
    await AsyncStorage.setItem(key, text);
    expect(await store.read(operationId)).toBeNull();
    expect(await AsyncStorage.getItem(key)).toBeNull();
  },
);
