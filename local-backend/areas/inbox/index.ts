/*
 * Answers the inbox operations: listing threads and messages, marking them read, archiving,
 * writing tickets and replies, and downloading files. Handlers take the caller's threads from
 * inbox(state) and change those objects directly, then publish inbox.changed on the account's
 * feed. Threads that stand for a platform conversation pass through the same handlers, but a reply
 * to one is handed to messaging. A new ticket, or a reply to an open one, also gets an automatic
 * answer from support a moment later.
 */
import { findSampleUser, type SampleUser } from '../../accounts';
import { defineArea } from '../../area';
import { bytesResponse } from '../../bytes';
import type { OperationRequest } from '../../operation';
import { pageAfter } from '../../pageAfter';
import { HttpProblem, notFound } from '../../problems';
import { requiredText } from '../../requiredText';
import type { State } from '../../state';
import { checkedText } from '../messaging/conversations';
import { messaging } from '../messaging/state';
import type { StoredThread } from './storedThread';
import { createMessage, inbox, lastMessageAt, toMessage, toThread, unreadCount } from './threads';

const THREADS_A_PAGE = 10;
const MESSAGES_A_PAGE = 20;
const MAX_SUBJECT = 100;
const MAX_TEXT = 4000;
/**
 * Applied when a ticket is created, and sent to the app unchanged by getInboxLimits.
 */
const LIMITS = { windowHours: 24, threadCreateLimit: 5, openThreadLimit: 3 };
/** Long enough for the user to see the sent message first. */
const ANSWER_AFTER_MS = 1500;

type InThread = Pick<OperationRequest<'getInboxThread'>, 'param' | 'account' | 'state'>;
/**
 * Throws notFound for an id that is not among the account's threads, so handlers that use it need
 * no check of their own.
 */
const threadOf = ({ param, account, state }: InThread) => inbox(state).find(account.id, param('threadId'));

const notify = (state: State, accountId: string, { id }: StoredThread) =>
  messaging(state).feedOf(accountId).publish('inbox.changed', { threadId: id });

/**
 * The time comes from state.now() because this also runs from a timer or a control, outside a
 * request.
 */
function replyAsSupport(state: State, accountId: string, thread: StoredThread, bodyMd: string): void {
  thread.messages.push(createMessage({ sender: 'operator', bodyMd }, state.now()));
  // A thread that the user archived in the meantime returns to the list, where the answer can be
  // seen.
  thread.isArchived = false;
  notify(state, accountId, thread);
}

function replyLater(state: State, accountId: string, thread: StoredThread): void {
  const reply = () => replyAsSupport(state, accountId, thread, '收到了，我们会在一个工作日内回复您。');
  // unref keeps a pending answer from holding the Node process open.
  setTimeout(reply, ANSWER_AFTER_MS).unref();
}

export const inboxArea = defineArea({
  state: inbox,
  handlers: {
    // Counts threads, not messages: a thread with three unread messages adds one.
    getInboxSummary: ({ account, state }) => ({
      unreadThreads: inbox(state)
        .of(account.id)
        .filter((thread) => !thread.isArchived && unreadCount(thread) > 0).length,
    }),
    listInboxThreads({ account, state, query }) {
      const threads = inbox(state)
        .of(account.id)
        .filter(({ isArchived }) => !isArchived)
        .sort((a, b) => lastMessageAt(b) - lastMessageAt(a));
      const { page, nextCursor } = pageAfter(threads, ({ id }) => id, {
        cursor: query.get('cursor'),
        length: THREADS_A_PAGE,
      });
      return { items: page.map(toThread), nextCursor };
    },
    getInboxThread: (request) => ({ thread: toThread(threadOf(request)) }),
    listInboxMessages(request) {
      // Copied first because reverse works in place, and the stored order has to stay oldest first
      // for the read count to hold.
      const newestFirst = [...threadOf(request).messages].reverse();
      const { page, nextCursor } = pageAfter(newestFirst, ({ id }) => id, {
        cursor: request.query.get('cursor'),
        length: MESSAGES_A_PAGE,
      });
      // Pages go back in time, but each page is turned round to read from old to new. Of 45
      // messages, the first page holds 26 to 45 in that order.
      return { items: page.reverse().map(toMessage), nextCursor };
    },
    markInboxThreadRead(request) {
      const thread = threadOf(request);
      // On a platform thread this assignment runs a setter that updates the user's place in the
      // conversation.
      thread.read = thread.messages.length;
      notify(request.state, request.account.id, thread);
    },
    markAllInboxRead({ account, state }) {
      // Archived threads are included, so they do not come back with old unread messages when they
      // are restored.
      for (const thread of inbox(state).of(account.id)) {
        thread.read = thread.messages.length;
        notify(state, account.id, thread);
      }
    },
    archiveInboxThread(request) {
      const thread = threadOf(request);
      thread.isArchived = request.body.archived === true;
      notify(request.state, request.account.id, thread);
    },

    getInboxLimits: () => LIMITS,
    createInboxThread({ account, body, state, now }) {
      // The texts are checked before the limits, so an invalid ticket reports its text error
      // rather than 429.
      const [title, bodyMd] = [
        requiredText(body.subject, 'subject', MAX_SUBJECT),
        requiredText(body.bodyMd, 'bodyMd', MAX_TEXT),
      ];
      const tickets = inbox(state)
        .of(account.id)
        .filter(({ source }) => source === 'user');
      // The window slides with the clock: a ticket stops counting once it is 24 hours old.
      const since = now - LIMITS.windowHours * 3_600_000;
      // Closing a ticket frees a place under the open limit but not under the creation limit:
      // after five tickets within the window, a sixth is refused even if all five are closed.
      const isOverLimit =
        tickets.filter(({ isOpen }) => isOpen).length >= LIMITS.openThreadLimit ||
        tickets.filter(({ createdAt }) => createdAt > since).length >= LIMITS.threadCreateLimit;
      if (isOverLimit) throw new HttpProblem(429, 'RATE_LIMITED');
      // read is 1 because the first message is the user's own.
      const thread = inbox(state).add(account.id, {
        title,
        source: 'user',
        isOpen: true,
        read: 1,
        messages: [{ sender: 'user', bodyMd }],
      });
      notify(state, account.id, thread);
      replyLater(state, account.id, thread);
      return { thread: toThread(thread) };
    },
    createInboxMessage(request) {
      const { account, body, state, now } = request;
      const thread = threadOf(request);
      // A platform thread is rebuilt on each lookup, so a message pushed to its list would be
      // lost. It has to be written to the conversation itself.
      if (thread.conversation) {
        messaging(state).sendMessage(thread.conversation, account.id, { text: checkedText(body.bodyMd) });
        return;
      }
      if (!thread.isOpen) throw new HttpProblem(403, 'INBOX_REPLIES_DISABLED');
      // read stays as it is, because unreadCount skips the user's own messages.
      thread.messages.push(
        createMessage({ sender: 'user', bodyMd: requiredText(body.bodyMd, 'bodyMd', MAX_TEXT) }, now),
      );
      notify(state, account.id, thread);
      replyLater(state, account.id, thread);
    },

    async downloadInboxAttachment(request) {
      const { account, param, state } = request;
      // The search covers the caller's threads alone, so another account's attachment gives 404.
      const file = inbox(state)
        .of(account.id)
        .flatMap(({ messages }) => messages.flatMap(({ files }) => files))
        .find(({ id }) => id === param('attachmentId'));
      if (!file) throw notFound('attachment');
      if (file.isDownloaded) throw new HttpProblem(410, 'ATTACHMENT_CONSUMED');
      // Set before the await, so a second request that arrives while the content is being read
      // already gets 410. Files without oneTime stay available.
      file.isDownloaded = file.oneTime;
      const content = await file.content();
      if (!content) throw notFound('attachment');
      return bytesResponse(request, content, { 'Content-Type': 'application/octet-stream' });
    },
  },
  controls: {
    /** Support replies to the ticket with this title, and can close it. */
    answerTicket(
      state,
      { to, title, text, closes = false }: { to: SampleUser; title: string; text: string; closes?: boolean },
    ): void {
      const { id } = findSampleUser(state.accounts, to);
      // If several threads share the title, the first in stored order is answered.
      const thread = inbox(state)
        .of(id)
        .find((each) => each.title === title);
      if (!thread) throw notFound('thread');
      // Without closes, the thread is open afterwards, even if it was closed before.
      thread.isOpen = !closes;
      replyAsSupport(state, id, thread, text);
    },
  },
});
