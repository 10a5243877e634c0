/** Oldest first. `nextCursor` requests the page before it. */
export interface ThreadPage<Message> {
  items: Message[];
  nextCursor: string | null;
}

/** All loaded messages of a conversation, without a gap up to the newest one. */
export interface Thread<Message> {
  /** The messages before the newest page, oldest first. */
  older: Message[];
  newest: ThreadPage<Message>;
  /** Requests the page before all of these; null when there is none. */
  cursor: string | null;
}

export const messagesOf = <Message>({ older, newest }: Thread<Message>): Message[] => [
  ...older,
  ...newest.items,
];

/**
 * Adds the refetched newest page. It may start later than before: then the messages before its first one become older
 * ones. If it has no message in common with the last one, some may be missing in between, and only the new page is
 * kept.
 */
export function withNewest<Message extends { id: string }>(
  thread: Thread<Message> | null,
  newest: ThreadPage<Message>,
): Thread<Message> {
  const [first] = newest.items;
  const ids = new Set(newest.items.map(({ id }) => id));
  const isContinued = thread?.newest.items.some(({ id }) => ids.has(id));
  // Without a cursor, the page contains the whole conversation.
  if (!thread || !first || !isContinued || newest.nextCursor === null) {
    return { older: [], newest, cursor: newest.nextCursor };
  }
  const known = messagesOf(thread);
  const start = known.findIndex(({ id }) => id === first.id);
  // If the first message was not known, it is older than all known ones.
  if (start < 0) return { older: [], newest, cursor: newest.nextCursor };
  return { older: known.slice(0, start), newest, cursor: thread.cursor };
}

/** Adds the page that `cursor` has requested. Ignores it if the list has started again since the request. */
export function withOlder<Message extends { id: string }>(
  thread: Thread<Message>,
  cursor: string,
  { items, nextCursor }: ThreadPage<Message>,
): Thread<Message> {
  if (thread.cursor !== cursor) return thread;
  const ids = new Set(messagesOf(thread).map(({ id }) => id));
  return {
    ...thread,
    older: [...items.filter(({ id }) => !ids.has(id)), ...thread.older],
    cursor: nextCursor === cursor ? null : nextCursor,
  };
}

/**
 * Updates the messages before the message `end` with the refetched page. Those that it lacks now were deleted. The page may
 * start before the oldest loaded message: then the list starts with the page.
 */
export function withRefetched<Message extends { id: string }>(
  thread: Thread<Message>,
  end: string,
  { items, nextCursor }: ThreadPage<Message>,
): Thread<Message> {
  const refetched = new Map(items.map((message) => [message.id, message]));
  const older = thread.older.map((message) => refetched.get(message.id) ?? message);
  const ids = [...older, ...thread.newest.items].map(({ id }) => id);
  const to = ids.indexOf(end);
  if (to < 0 || (items.length === 0 && nextCursor !== null)) return { ...thread, older };

  const from = nextCursor === null ? -1 : ids.indexOf(items[0]?.id ?? '');
  const newestIds = new Set(ids.slice(older.length));
  return {
    ...thread,
    older: [
      ...older.slice(0, Math.max(from, 0)),
      ...items.filter(({ id }) => !newestIds.has(id)),
      ...older.slice(to),
    ],
    cursor: from < 0 ? nextCursor : thread.cursor,
  };
}
