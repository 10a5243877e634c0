import { useEffect, useRef, useState } from 'react';
import { messagesOf, type Thread, type ThreadPage, withNewest, withOlder, withReread } from './thread';

/** The messages from `first` on are as the server has them, as far as anybody knows; `cursor` asks for those before. */
interface Checked {
  first: string;
  cursor: string | null;
}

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

  const checked = useRef<Checked>(null);
  const oldestInSight = useRef<string>(null);

  /** From where on older messages in sight have to be read again. */
  function takeUnchecked() {
    const from = checked.current;
    const all = latest.current ? messagesOf(latest.current) : [];
    const placeOf = (id: string | null) => all.findIndex((message) => message.id === id);
    const seen = placeOf(oldestInSight.current);
    if (!from?.cursor || seen < 0 || seen >= placeOf(from.first)) return null;
    checked.current = null;
    return { first: from.first, cursor: from.cursor };
  }

  /** Shows what has become of the older messages that are in sight: one of them may have been recalled. */
  async function rereadSeen() {
    const goOnFrom = (reached: Checked) => {
      // More news may have come meanwhile.
      if (!checked.current) checked.current = reached;
    };
    for (let from = takeUnchecked(); from; from = takeUnchecked()) {
      const { first, cursor } = from;
      const { items, nextCursor } = await load(cursor).catch((error) => {
        goOnFrom({ first, cursor });
        throw error;
      });
      setThread((known) => known && withReread(known, first, items));
      goOnFrom(items[0] ? { first: items[0].id, cursor: nextCursor } : { first, cursor: null });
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

    /**
     * Gives the messages of the next older page, to everybody who asks while it is on its way; null when
     * there is none.
     */
    async loadOlder() {
      const cursor = latest.current?.cursor;
      if (!cursor) return null;
      if (!underWay.current) {
        underWay.current = loadPage(cursor).finally(() => {
          underWay.current = null;
        });
      }
      return underWay.current;
    },

    /**
     * Something may have happened to older messages. Those in sight are read again, the others when they come
     * into it.
     */
    async rereadOlder() {
      const newest = latest.current?.newest;
      const first = newest?.items[0]?.id;
      checked.current = newest && first ? { first, cursor: newest.nextCursor } : null;
      await rereadSeen();
    },

    /** Told whenever another message is the oldest in sight. */
    onSeen(oldestId: string) {
      oldestInSight.current = oldestId;
      rereadSeen().catch(() => {});
    },

    /** For what was done to a message that is in no page that will be read again. */
    changeOlder: (change: (messages: Message[]) => Message[]) =>
      setThread((known) => known && { ...known, older: change(known.older) }),
  };
}

/** What is known of the messages before those that are loaded. */
export type OlderMessages = ReturnType<typeof useThread>['older'];
