import { ApiError, TransportError } from '@/core/operations';
import type { ChatSendState } from './chatSend';
import { endingAfter, endingOf, type ReplyEnding } from './replyEnding';

const refusal = (status: number) => new ApiError({ status, code: 'X' });
const LOST = new TransportError('network');
const UNSENT = new TransportError('network', { neverSent: true });

test.each<[ChatSendState['status'], number | null, unknown, ReplyEnding | null]>([
  ['idle', null, null, null],
  ['streaming', null, null, null],
  ['done', null, null, 'whole'],
  ['refused', null, null, 'refused'],
  ['aborted', null, null, 'stopped'],
  ['error', 402, refusal(402), 'no-credits'],
  ['error', 429, refusal(429), 'failed'],
  // The assistant has reported a failure in the middle of its reply.
  ['error', null, null, 'failed'],
  ['uncertain', null, refusal(500), 'uncertain'],
  ['uncertain', null, LOST, 'uncertain'],
  ['uncertain', null, UNSENT, 'unsent'],
])('a stream with status "%s" (%s, %s) has the ending %s', (status, errorStatus, streamError, ending) => {
  expect(endingOf({ status, errorStatus, streamError })).toBe(ending);
});

test.each<[unknown, ReplyEnding]>([
  [refusal(402), 'no-credits'],
  [refusal(422), 'failed'],
  [refusal(502), 'uncertain'],
  [LOST, 'uncertain'],
  [new TransportError('unreadable', { status: 200 }), 'uncertain'],
  [UNSENT, 'unsent'],
])('a reply that is not streamed and fails with %s has the ending %s', (error, ending) => {
  expect(endingAfter(error)).toBe(ending);
});
