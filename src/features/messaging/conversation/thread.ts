import type { MessagingMessage, MessagingMessagePage } from '@/core/contract/records/messaging';

/** The messages of a conversation as far as they are loaded, from the newest back. */
export interface Thread {
  /** Those before the newest page, oldest first. */
  older: MessagingMessage[];
  newest: MessagingMessagePage;
  /** Asks for the page before all of these; null when there is none. */
  cursor: string | null;
}

export const messagesOf = ({ older, newest }: Thread): MessagingMessage[] => [...older, ...newest.items];

/**
 * The newest page was read again, and may begin later than before: what it no longer holds joins the older ones. When
 * the two have nothing in common, nobody knows what is missing between them, and only the new page stays.
 */
export function withNewest(thread: Thread | null, newest: MessagingMessagePage): Thread {
  const [first] = newest.items;
  const ids = new Set(newest.items.map(({ id }) => id));
  const isContinued = thread?.newest.items.some(({ id }) => ids.has(id));
  // A page that begins with the first message of all has everything.
  if (!thread || !first || !isContinued || newest.nextCursor === null) {
    return { older: [], newest, cursor: newest.nextCursor };
  }
  const older = messagesOf(thread).filter(
    ({ id, createdAt }) => !ids.has(id) && createdAt <= first.createdAt,
  );
  return { older, newest, cursor: thread.cursor };
}

/** The page that `cursor` has asked for. It may have been asked before the list began anew. */
export function withOlder(
  thread: Thread,
  cursor: string,
  { items, nextCursor }: MessagingMessagePage,
): Thread {
  if (thread.cursor !== cursor) return thread;
  const ids = new Set(messagesOf(thread).map(({ id }) => id));
  return {
    ...thread,
    older: [...items.filter(({ id }) => !ids.has(id)), ...thread.older],
    cursor: nextCursor === cursor ? null : nextCursor,
  };
}

/** How a list of messages changes when something was done to one of them. */
export type MessageChange = (messages: MessagingMessage[]) => MessagingMessage[];

export const withoutMessage =
  (id: string): MessageChange =>
  (messages) =>
    messages.filter((message) => message.id !== id);

export const withRecalled =
  (id: string): MessageChange =>
  (messages) =>
    messages.map((message) => (message.id === id ? { ...message, state: 'recalled' } : message));
