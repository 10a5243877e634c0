import { useEffect, useRef, useState } from 'react';
import { queryKeys } from '@/core/cache/queryKeys';
import { callServer } from '@/core/callServer';
import type { MessagingMessage } from '@/core/contract/records/messaging';
import { useUserQuery } from '@/core/serverQueries';
import type { ServerQuery } from '@/ui/state';
import { useMessagingEventStream } from '../events/useMessagingEvents';
import { rereadConversation } from './conversationRecords';
import { type MessageChange, messagesOf, type Thread, withNewest, withOlder } from './thread';

const CAPABILITIES_STALE_MS = 300_000;

/** All that an open conversation knows of itself, kept up to date while it is `focused`. */
export function useConversation(userId: string, conversationRef: string, focused: boolean) {
  const params = { conversationRef };
  const record = useUserQuery('getMessagingConversation', { params, staleTime: 0 });
  const newest = useUserQuery('listMessagingMessages', { params, staleTime: 0 });
  const capabilities = useUserQuery('getMessagingCapabilities', { staleTime: CAPABILITIES_STALE_MS });

  const [thread, setThread] = useState<Thread | null>(null);
  if (newest.data && newest.data !== thread?.newest) setThread(withNewest(thread, newest.data));

  const reread = () => rereadConversation(userId, conversationRef);
  useMessagingEventStream({
    enabled: focused && capabilities.data?.realtimeEnabled === true,
    reread,
  });

  const [older, setOlder] = useState<'idle' | 'loading' | 'failed'>('idle');
  /** As it will be drawn next: the page after one that has just arrived may be asked for before that. */
  const latest = useRef(thread);
  useEffect(() => {
    latest.current = thread;
  }, [thread]);
  const underWay = useRef<Promise<MessagingMessage[]>>(null);

  async function loadPage(cursor: string) {
    setOlder('loading');
    try {
      const page = await callServer('listMessagingMessages', { params: { conversationRef, cursor } });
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

  /** Gives the messages of the next older page, to everybody who asks while it is on its way; null when there is none. */
  async function loadOlder() {
    const cursor = latest.current?.cursor;
    if (!cursor) return null;
    underWay.current ??= loadPage(cursor);
    return underWay.current;
  }

  /** Both reads as one: the page shows the conversation, or says why it cannot. */
  const query: ServerQuery = {
    data: record.data && newest.data,
    error: record.error ?? newest.error,
    failureReason: record.failureReason ?? newest.failureReason,
    isFetching: record.isFetching || newest.isFetching,
    isPaused: record.isPaused || newest.isPaused,
    // Without its capabilities the conversation would stay deaf.
    refetch: () =>
      rereadConversation(
        userId,
        conversationRef,
        ...(capabilities.data ? [] : [queryKeys.userPrefix(userId, 'getMessagingCapabilities')]),
      ),
  };

  return {
    query,
    conversation: record.data?.conversation,
    messages: thread ? messagesOf(thread) : [],
    /** The newest of them, as the server gave them last. */
    newest: newest.data?.items ?? [],
    older: thread?.cursor ? older : ('none' as const),
    loadOlder,
    reread,
    /** For what was done to a message that is in no page that will be read again. */
    changeMessages: (change: MessageChange) =>
      setThread((known) => known && { ...known, older: change(known.older) }),
  };
}

export type OpenConversation = ReturnType<typeof useConversation>;
