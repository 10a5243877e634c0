/*
 * Simulates files attached to chat messages, with a paid offer to read the text in them. Reading
 * an attachment creates or renews its offer; accepting that offer by its ID charges the account
 * and starts a timed "processing" status, while declining makes the file ready at once. Status
 * changes go through `setStatus`, which also publishes them to the feed behind
 * `streamAttachmentStatuses`. Records, owners and the feed live in one state per running server.
 */
import { randomUUID } from 'node:crypto';
import type { ChatAttachment } from '@/core/contract/records/assistant';
import { findSampleUser } from '../../accounts';
import { defineArea, defineState } from '../../area';
import { balanceOf, charge } from '../../credits';
import { createEventFeed } from '../../eventFeed';
import type { OperationRequest } from '../../operation';
import { HttpProblem, invalid, notFound } from '../../problems';
import type { State } from '../../state';

const QUOTE_LASTS_MS = 10 * 60_000;
const READING_MS = 4000;
const DELETING_MS = 2500;

interface StoredAttachment {
  record: ChatAttachment;
  ownerId: string;
  /** Credits for reading the text in the file. Null when this is not offered. */
  price: number | null;
  /**
   * In milliseconds. Has no effect until `quoteOf` has made a first offer, which sets it again.
   */
  quotedAt: number;
}

type Sample = Pick<ChatAttachment, 'id' | 'filename' | 'sizeBytes' | 'status'> & { price?: number };

/** One message also has an attachment "lost", which no longer exists. */
const SAMPLES: Sample[] = [
  { id: 'tonight', filename: '今晚.jpg', sizeBytes: 960_000, status: 'awaiting_user_confirmation', price: 3 },
  {
    id: 'recipe-1',
    filename: '菜谱第一页.jpg',
    sizeBytes: 1_843_200,
    status: 'awaiting_user_confirmation',
    price: 6,
  },
  {
    id: 'recipe-2',
    filename: '菜谱第二页.jpg',
    sizeBytes: 2_097_152,
    status: 'awaiting_user_confirmation',
    price: 9,
  },
  { id: 'letter', filename: '给外公的信.txt', sizeBytes: 1536, status: 'ready' },
  {
    id: 'photo',
    filename: '1974 年冬天在老屋门口和邻居们的合影（背面有字，很淡）.png',
    sizeBytes: 26_214_400,
    status: 'processing',
  },
  { id: 'ledger', filename: '账本.pdf', sizeBytes: 734_003, status: 'failed', price: 14 },
  {
    id: 'whole-book',
    filename: '整本手抄菜谱.pdf',
    sizeBytes: 19_922_944,
    status: 'awaiting_user_confirmation',
    price: 48_000,
  },
  { id: 'map', filename: '去老屋的路.heic', sizeBytes: 0, status: 'awaiting_upload' },
  { id: 'envelope', filename: '信封.jpg', sizeBytes: 412_000, status: 'uploaded' },
];

/**
 * The sample users must exist before this runs, because `findSampleUser` throws otherwise. Each
 * record is a new object, so status changes on one server do not reach `SAMPLES` or another
 * server.
 */
const attachments = defineState(({ accounts, now }) => {
  const lin = findSampleUser(accounts, 'lin');
  return {
    all: new Map(
      SAMPLES.map(({ price = null, ...sample }): [string, StoredAttachment] => [
        sample.id,
        { record: { ...sample, ocrQuote: null }, ownerId: lin.id, price, quotedAt: now() },
      ]),
    ),
    feed: createEventFeed(),
  };
});

function findAttachment({
  param,
  account,
  state,
}: Pick<OperationRequest<'getAttachment'>, 'param' | 'account' | 'state'>) {
  const attachment = attachments(state).all.get(param('attachmentId'));
  // A missing attachment has no owner and fails the same comparison, so another user's attachment
  // and an unknown ID give the same answer.
  if (attachment?.ownerId !== account.id) throw notFound('attachment');
  // Deleted records stay in the map, which is how their owner gets 410 instead of 404.
  if (attachment.record.status === 'deleted') throw new HttpProblem(410, 'ATTACHMENT_DELETED');
  return attachment;
}

/** The current offer. An expired one is replaced. */
function quoteOf(attachment: StoredAttachment, now: number): ChatAttachment['ocrQuote'] {
  const { record, price, quotedAt } = attachment;
  if (price === null) return null;
  // An offer still holds at exactly ten minutes. After that a new ID is issued, and accepting the
  // old one fails. A price of 6 gives an estimate of 6 and an allowed maximum of 8.
  if (!record.ocrQuote || now > quotedAt + QUOTE_LASTS_MS) {
    record.ocrQuote = { id: randomUUID(), estimatedCredits: price, confirmedCreditsMaxAllowed: price + 2 };
    attachment.quotedAt = now;
  }
  return record.ocrQuote;
}

/**
 * Change a status through this function: a direct assignment to the record would not reach
 * listening clients.
 */
function setStatus(state: State, { record }: StoredAttachment, status: string): void {
  record.status = status;
  attachments(state).feed.publish('attachment.status', { attachmentId: record.id, status });
}

/** Sets a status, and `next` after a while, unless the status has changed in between. */
function setTemporaryStatus(
  state: State,
  attachment: StoredAttachment,
  status: string,
  next: string,
  ms: number,
): void {
  setStatus(state, attachment, status);
  const finish = () => {
    // Example: a file is deleted 2 s after reading began. The reading timer fires at 4 s, finds
    // "deleting" and does nothing; the deletion timer fires at 4.5 s and sets "deleted".
    if (attachment.record.status !== status) return;
    // Ends the offer, so `quoteOf` returns null from now on.
    attachment.price = null;
    setStatus(state, attachment, next);
  };
  // `unref` keeps a pending timer from holding the Node.js process open.
  setTimeout(finish, ms).unref();
}

export const assistantAttachmentArea = defineArea({
  state: attachments,
  handlers: {
    getAttachment(request) {
      const attachment = findAttachment(request);
      // Fetching has a side effect: it may issue a new offer, which replaces an expired one.
      return { ...attachment.record, ocrQuote: quoteOf(attachment, request.now) };
    },

    /** A request with another idempotency key is a new order, and is charged again. */
    decideAttachmentProcessing(request) {
      const { account, body, state, now } = request;
      const attachment = findAttachment(request);
      const quote = quoteOf(attachment, now);
      // `quoteOf` has just replaced an expired offer, so an outdated ID no longer matches. Without
      // a price there is no offer, and the request fails here too.
      if (quote?.id !== body.quoteId) throw new HttpProblem(409, 'ATTACHMENT_QUOTE_EXPIRED');
      if (body.decision === 'decline_ocr') {
        attachment.price = null;
        setStatus(state, attachment, 'ready');
        return;
      }
      const { estimatedCredits } = quote;
      // The user's limit must cover the estimate: with an estimate of 6, a limit of 5 is refused
      // and 6 is accepted.
      if (body.confirmedCreditsMax < estimatedCredits) throw invalid({ confirmedCreditsMax: 'is too low' });
      // The check and the charge run without an `await` in between, so no other request can spend
      // the credits meanwhile.
      if (balanceOf(account.credits) < estimatedCredits) throw new HttpProblem(402, 'INSUFFICIENT_CREDITS');
      const description = `识别文字：${attachment.record.filename}`;
      charge(account.credits, estimatedCredits, { type: 'attachment_ocr', description }, now);
      setTemporaryStatus(state, attachment, 'processing', 'ready', READING_MS);
    },

    deleteAttachment(request) {
      // Answers while the status is still "deleting"; "deleted" follows through the feed.
      setTemporaryStatus(request.state, findAttachment(request), 'deleting', 'deleted', DELETING_MS);
    },

    streamAttachmentStatuses(request) {
      const ids = new Set(request.query.getAll('ids'));
      const { all, feed } = attachments(request.state);
      // The feed carries the events of all users. An event passes if the client asked for its ID
      // and owns the attachment; IDs of others are ignored without an error.
      const isOwn = (data: unknown) => {
        const { attachmentId } = data as { attachmentId: string };
        return ids.has(attachmentId) && all.get(attachmentId)?.ownerId === request.account.id;
      };
      return feed.listen(request, isOwn);
    },
  },
  controls: {
    /** Changes the status of an attachment, and notifies the app. */
    setAttachmentStatus(state, { id, status }: { id: string; status: string }) {
      // Skips the ownership check and leaves the price alone. A pending timer does nothing once
      // the status differs from the one it set.
      const attachment = attachments(state).all.get(id);
      if (attachment) setStatus(state, attachment, status);
    },
  },
});
