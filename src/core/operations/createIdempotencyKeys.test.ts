import { ApiError, TransportError } from '@/core/contract/callErrors';
import { createIdempotencyKeys } from './createIdempotencyKeys';

const refused = (status: number, code = 'NO', operationId = 'createNote') =>
  new ApiError({ status, code, operationId });

test.each<[string, Error | null, boolean]>([
  ['succeeded', null, false],
  ['got no response', new TransportError('network'), true],
  ['met a server error', refused(503), true],
  ['came too early', refused(429), true],
  ['had an expired token', refused(401), true],
  ['lacked credits', refused(402), false],
  ['was not allowed', refused(403), false],
  ['was invalid', refused(422), false],
  ['needs a unique ID of the user first', refused(403, 'MESSAGING_UNIQUE_ID_REQUIRED'), true],
  ['met a conflict', refused(409), false],
  ['needs a confirmation on another device first', refused(409, 'WAITING', 'createNotesAskAiDraft'), true],
])('a retry of a request that %s has the same key: %s', async (_what, failure, isSame) => {
  const withKey = createIdempotencyKeys();
  const keys: string[] = [];
  const send = async (key: string) => {
    keys.push(key);
    if (failure && keys.length === 1) throw failure;
  };
  await withKey('name', send).catch(() => {});
  await withKey('name', send);
  expect(keys[0] === keys[1]).toBe(isSame);
});
