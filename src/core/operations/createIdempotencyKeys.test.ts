import { ApiError, mayHaveSucceeded, TransportError } from '@/core/contract/callErrors';
import { createIdempotencyKeys } from './createIdempotencyKeys';

const refused = (status: number, code = 'NO', operationId = 'createNote') =>
  new ApiError({ status, code, operationId });

test.each<[string, boolean, boolean, Error | null]>([
  ['succeeded', false, false, null],
  ['got no response', true, true, new TransportError('network')],
  ['was never sent', true, false, new TransportError('network', { neverSent: true })],
  ['met a server error', true, true, refused(503)],
  ['came too early', true, false, refused(429)],
  ['had an expired token', true, false, refused(401)],
  ['lacked credits', false, false, refused(402)],
  ['was not allowed', false, false, refused(403)],
  ['was invalid', false, false, refused(422)],
  ['needs a unique ID of the user first', true, false, refused(403, 'MESSAGING_UNIQUE_ID_REQUIRED')],
  ['met a conflict', false, false, refused(409)],
  [
    'needs a confirmation on another device first',
    true,
    false,
    refused(409, 'WAITING', 'createNotesAskAiDraft'),
  ],
])(
  'after a request that %s, a retry has the same key: %s. In maintenance, its outcome is uncertain: %s',
  async (_what, isSame, isUncertain, failure) => {
    const withKey = createIdempotencyKeys();
    const keys: string[] = [];
    const failures = [failure, new ApiError({ status: 503, code: 'NO', neverSent: true })];
    const send = async (key: string) => {
      const error = failures[keys.push(key) - 1];
      if (error) throw error;
    };
    await withKey('name', send).catch(() => {});
    const error = await withKey('name', send).catch((thrown) => thrown);
    expect([keys[0] === keys[1], error.status, mayHaveSucceeded(error)]).toEqual([isSame, 503, isUncertain]);
  },
);
