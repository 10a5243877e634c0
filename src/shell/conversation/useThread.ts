import { useEffect, useRef, useState } from 'react';
import { messagesOf, type Thread, type ThreadPage, withChanged, withNewest, withOlder } from './thread';

/** So many pages before the newest one may hold something that has changed. */
const REREAD_PAGES = 3;

/**
 * The messages of an open conversation: the newest page, which is read again and again, and older ones, which
 * are read again only when asked for. `load` gives the page that a cursor asks for.
 */
export function useThread<Message extends { id: string }>(
  newest: ThreadPage<Message> | undefined,
  load: (cursor: string) => Promise<ThreadPage<Message>>,
) {
  const [thread, setThread] = useState<Thread<Message> | null>(null);
  if (newest && newest !== thread?.newest) setThread(withNewest(thread, newest));

  const [older, setOlder] = useState<'idle' | 'loading' | 'failed'>('idle');
  /** As it will be drawn next: the page after one that has just arrived may be asked for before that. */
  const latest = useRef(thread);
  useEffect(() => {
    latest.current = thread;
  }, [thread]);
  const underWay = useRef<Promise<Message[]>>(null);

  async function loadPage(cursor: string) {
    setOlder('loading');
    try {
      const page = await load(cursor);
      latest.current = latest.current && withOlder(latest.current, cursor, page);
      setThread((known) => known && withOlder(known, cursor, page));
      setOlder('idle');
      return page.items;
    } catch (error) {
      setOlder('failed');
      throw error;
    } finally {
      underWay.current = null;
    }
  }

  return {
    messages: thread ? messagesOf(thread) : [],
    older: thread?.cursor ? older : ('none' as const),

    /** Gives the messages of the next older page, to everybody who asks while it is on its way; null when there is none. */
    async loadOlder() {
      const cursor = latest.current?.cursor;
      if (!cursor) return null;
      underWay.current ??= loadPage(cursor);
      return underWay.current;
    },

    /** Shows what has become of older messages: one of them may have been recalled. */
    async rereadOlder() {
      let cursor = latest.current?.newest.nextCursor ?? null;
      for (let count = 0; cursor && latest.current?.older.length && count < REREAD_PAGES; count += 1) {
        const { items, nextCursor } = await load(cursor);
        const isLoaded = latest.current.older.some(({ id }) => id === items[0]?.id);
        setThread((known) => known && withChanged(known, items));
        cursor = isLoaded ? nextCursor : null;
      }
    },

    /** For what was done to a message that is in no page that will be read again. */
    changeOlder: (change: (messages: Message[]) => Message[]) =>
      setThread((known) => known && { ...known, older: change(known.older) }),
  };
}

/** What is known of the messages before those that are loaded. */
export type OlderMessages = ReturnType<typeof useThread>['older'];
