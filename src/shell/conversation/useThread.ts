import { useEffect, useRef, useState } from 'react';
import { createOlderRefetch } from './createOlderRefetch';
import { messagesOf, type Thread, type ThreadPage, withNewest, withOlder, withRefetched } from './thread';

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
  const olderRequest = useRef<Promise<Message[]>>(null);
  const [olderRefetch] = useState(createOlderRefetch<Message>);
  useEffect(() => {
    latest.current = thread;
    if (thread) olderRefetch.addPage(thread.newest);
  }, [thread, olderRefetch]);

  /** One of the visible messages may have been recalled. */
  const refetchVisible = () =>
    olderRefetch.refetchVisible({
      getMessages: () => (latest.current ? messagesOf(latest.current) : []),
      load,
      onRefetched(end, page) {
        latest.current = latest.current && withRefetched(latest.current, end, page);
        setThread((known) => known && withRefetched(known, end, page));
      },
    });

  async function loadPage(cursor: string) {
    setOlder('loading');
    const addPage = olderRefetch.startPage();
    const page = await load(cursor).catch((error) => {
      setOlder('failed');
      throw error;
    });
    addPage(page);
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
      olderRefetch.invalidate(latest.current?.older ?? []);
      await refetchVisible();
    },

    /** Call this when other messages are visible. */
    onSeen(ids: readonly string[]) {
      olderRefetch.setVisible(ids);
      refetchVisible().catch(() => {});
    },

    /** Applies a change to the loaded older messages, because their pages are not refetched after an action. */
    changeOlder: (change: (messages: Message[]) => Message[]) =>
      setThread((known) => known && { ...known, older: change(known.older) }),
  };
}

/** The state of the messages before the loaded ones. */
export type OlderMessages = ReturnType<typeof useThread>['older'];
