import { ApiError, TransportError } from '@/core/contract/callErrors';
import { createIdempotencyKeys } from './createIdempotencyKeys';

const refused = (status: number, code = 'NO', operationId = 'createNote') =>
  new ApiError({ status, code, operationId });

test.each<[string, Error | null, boolean]>([
  ['was done', null, false],
  ['has lost its answer', new TransportError('network'), true],
  ['found the server failing', refused(503), true],
  ['came too often', refused(429), true],
  ['found a sign-in that had ended', refused(401), true],
  ['could not be paid', refused(402), false],
  ['was not allowed', refused(403), false],
  ['made no sense', refused(422), false],
  ['waits for a name of its writer', refused(403, 'MESSAGING_UNIQUE_ID_REQUIRED'), true],
  ['came into a conflict', refused(409), false],
  ['waits for a yes on another device', refused(409, 'WAITING', 'createNotesAskAiDraft'), true],
])('a repeat of a request that %s has its key: %s', async (_what, failure, isSame) => {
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
