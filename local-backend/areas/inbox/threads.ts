/*
 * Keeps each account's inbox threads in memory and converts them to the records that the app
 * receives. A lookup joins the stored threads with threads made on the spot from the account's
 * platform conversations, so callers handle both alike. Previews, unread counts and last message
 * times are computed from the messages whenever a record is made, so there is nothing to update
 * when a message is added.
 */
import { randomUUID } from 'node:crypto';
import type { InboxMessage, InboxThread } from '@/core/contract/records/inbox';
import { findSampleUser } from '../../accounts';
import { defineState } from '../../area';
import { notFound } from '../../problems';
import { messaging } from '../messaging/state';
import { toPlatformThread } from './platformThreads';
import { SAMPLE_THREADS } from './samples';
import type { StoredMessage, StoredThread } from './storedThread';

type NewMessage = Partial<Omit<StoredMessage, 'id'>>;
type NewThread = Partial<Omit<StoredThread, 'id' | 'messages'>> & { messages: NewMessage[] };

/**
 * The given fields are spread last and replace the defaults, including a createdAt of the
 * message's own.
 */
export const createMessage = (message: NewMessage, now: number): StoredMessage => ({
  id: randomUUID(),
  sender: 'system',
  bodyMd: null,
  template: null,
  files: [],
  createdAt: now,
  ...message,
});

/** The threads of all users. A user who has none yet receives a welcome. */
export const inbox = defineState((state) => {
  const threadsByAccount = new Map<string, StoredThread[]>();
  // One counter serves all accounts, so ids do not repeat between them. The first thread gets
  // '4201'.
  let lastId = 4200;

  function create({ messages, ...thread }: NewThread): StoredThread {
    // Messages without a time of their own get this one, so a sample thread's messages are as old
    // as the thread.
    const createdAt = thread.createdAt ?? state.now();
    return {
      id: String(++lastId),
      title: null,
      template: null,
      category: 'notice',
      cta: null,
      source: 'system',
      read: 0,
      isArchived: false,
      isOpen: false,
      createdAt,
      ...thread,
      messages: messages.map((message) => createMessage(message, createdAt)),
    };
  }

  function ownThreadsOf(accountId: string): StoredThread[] {
    const threads = threadsByAccount.get(accountId) ?? [
      create({ template: { key: 'welcome' }, messages: [{ template: { key: 'welcome' } }] }),
    ];
    // Storing the list keeps a new welcome thread, with its id and read count, for the next call.
    threadsByAccount.set(accountId, threads);
    return threads;
  }

  // The list from `of` is a new array, so callers can sort or filter it freely. The account's own
  // threads in it are the stored objects, so changes to their fields last. A thread whose flag is
  // off is left out but stays stored.
  const own = {
    /** Notifications, tickets, and conversations with the platform. */
    of: (accountId: string): StoredThread[] => [
      ...ownThreadsOf(accountId).filter(({ flag }) => !flag || state.flags[flag]),
      ...messaging(state)
        .allOf(accountId)
        .filter(({ conversation }) => conversation.kind === 'platform')
        .map(({ conversation, me }) => toPlatformThread(conversation, me)),
    ],
    add(accountId: string, thread: NewThread): StoredThread {
      const added = create(thread);
      // Added to the stored list; pushing to the result of `of` would have no lasting effect.
      ownThreadsOf(accountId).push(added);
      return added;
    },
    find(accountId: string, id: string): StoredThread {
      // Unknown ids, other accounts' threads and threads hidden by a flag all end in the same
      // notFound.
      const thread = own.of(accountId).find((each) => each.id === id);
      if (!thread) throw notFound('thread');
      return thread;
    },
  };

  const threads = SAMPLE_THREADS.map(({ hoursAgo, ...thread }) =>
    create({ ...thread, createdAt: state.now() - hoursAgo * 3_600_000 }),
  );
  // With this list in place, Lin does not get the automatic welcome; the samples bring their own.
  threadsByAccount.set(findSampleUser(state.accounts, 'lin').id, threads);
  return own;
});

/**
 * Relies on messages being stored oldest first. A thread without messages falls back to its own
 * creation time.
 */
export const lastMessageAt = ({ messages, createdAt }: StoredThread): number =>
  messages.at(-1)?.createdAt ?? createdAt;

/**
 * For messages from user, operator and system with read at 1, the result is 2. Messages that the
 * user wrote after that point do not count.
 */
export const unreadCount = ({ messages, read }: StoredThread): number =>
  messages.slice(read).filter(({ sender }) => sender !== 'user').length;

/**
 * The preview is null when the last message has just a template, because its text is then null.
 */
export const toThread = (thread: StoredThread): InboxThread => {
  const { id, title, template, category, cta, source, messages, isOpen } = thread;
  return {
    id,
    title,
    template,
    category,
    cta,
    source,
    preview: messages.at(-1)?.bodyMd ?? null,
    lastMessageAt: new Date(lastMessageAt(thread)).toISOString(),
    unreadCount: unreadCount(thread),
    repliesEnabled: isOpen,
  };
};

/**
 * Leaves out the stored time and the content function, and turns isDownloaded into the status that
 * the app shows.
 */
export const toMessage = ({ files, createdAt: _, ...message }: StoredMessage): InboxMessage => ({
  ...message,
  attachments: files.map(({ content: _content, isDownloaded, ...file }) => ({
    ...file,
    status: isDownloaded ? 'consumed' : 'ready',
  })),
});
