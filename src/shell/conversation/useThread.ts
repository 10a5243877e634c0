import { useEffect, useRef, useState } from 'react';
import { messagesOf, type Thread, type ThreadPage, withNewest, withOlder, withRefetched } from './thread';

/** The messages from `first` on are up to date, and `cursor` requests those before. */
interface UpToDate {
  first: string;
  cursor: string | null;
}

/**
 * The messages of an open conversation: the newest page, which is refetched often, and older ones, which are refetched
 * only on request. `load` returns the page for a cursor.
 */
export function useThread<Message extends { id: string }>(
  newest: ThreadPage<Message> | undefined,
  load: (cursor: string) => Promise<ThreadPage<Message>>,
) {
  const [thread, setThread] = useState<Thread<Message> | null>(null);
  if (newest && newest !== thread?.newest) setThread(withNewest(thread, newest));

  const [older, setOlder] = useState<'idle' | 'loading' | 'failed'>('idle');
  /** The state that will be rendered next. The next page may be requested before that. */
  const latest = useRef(thread);
  useEffect(() => {
    latest.current = thread;
  }, [thread]);
  const olderRequest = useRef<Promise<Message[]>>(null);

  const upToDate = useRef<UpToDate>(null);
  const oldestVisible = useRef<string>(null);

  /**
   * Returns from where on the visible older messages have to be refetched; null if they need not, or if this is already
   * in progress.
   */
  function takeStale() {
    const from = upToDate.current;
    const all = latest.current ? messagesOf(latest.current) : [];
    const placeOf = (id: string | null) => all.findIndex((message) => message.id === id);
    const seen = placeOf(oldestVisible.current);
    if (!from?.cursor || seen < 0 || seen >= placeOf(from.first)) return null;
    upToDate.current = null;
    return { first: from.first, cursor: from.cursor };
  }

  /** Updates the visible older messages, because one of them may have been recalled. */
  async function refetchVisible() {
    const continueFrom = (reached: UpToDate) => {
      // Another refetch may have been requested in the meantime.
      if (!upToDate.current) upToDate.current = reached;
    };
    for (let from = takeStale(); from; from = takeStale()) {
      const { first, cursor } = from;
      const { items, nextCursor } = await load(cursor).catch((error) => {
        continueFrom({ first, cursor });
        throw error;
      });
      setThread((known) => known && withRefetched(known, first, items));
      continueFrom(items[0] ? { first: items[0].id, cursor: nextCursor } : { first, cursor: null });
    }
  }

  async function loadPage(cursor: string) {
    setOlder('loading');
    const page = await load(cursor).catch((error) => {
      setOlder('failed');
      throw error;
    });
    latest.current = latest.current && withOlder(latest.current, cursor, page);
    setThread((known) => known && withOlder(known, cursor, page));
    setOlder('idle');
    return page.items;
  }

  return {
    messages: thread ? messagesOf(thread) : [],
    older: thread?.cursor ? older : ('none' as const),

    /** Returns the messages of the next older page; null when there is none. Parallel calls share one request. */
    async loadOlder() {
      const cursor = latest.current?.cursor;
      if (!cursor) return null;
      if (!olderRequest.current) {
        olderRequest.current = loadPage(cursor).finally(() => {
          olderRequest.current = null;
        });
      }
      return olderRequest.current;
    },

    /**
     * Call this when older messages may have changed. Visible ones are refetched at once, and the others when they
     * become visible.
     */
    async refetchOlder() {
      const newest = latest.current?.newest;
      const first = newest?.items[0]?.id;
      upToDate.current = newest && first ? { first, cursor: newest.nextCursor } : null;
      await refetchVisible();
    },

    /** Call this when another message is the oldest visible one. */
    onSeen(oldestId: string) {
      oldestVisible.current = oldestId;
      refetchVisible().catch(() => {});
    },

    /** For an action on an older message, whose page is not refetched. */
    changeOlder: (change: (messages: Message[]) => Message[]) =>
      setThread((known) => known && { ...known, older: change(known.older) }),
  };
}

/** The state of the messages before the loaded ones. */
export type OlderMessages = ReturnType<typeof useThread>['older'];
