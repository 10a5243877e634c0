import { useEffect } from 'react';
import { queryKeys } from '@/core/cache/queryKeys';
import { refetchQueries as rereadNow } from '@/core/cache/refetchQueries';
import { callServer } from '@/core/callServer';
import type { MessagingConversation } from '@/core/contract/records/messaging';
import { userQuery, useUserQuery } from '@/core/serverQueries';
import { services } from '@/core/services';
import { findInCachedLists } from '@/core/userRecords';
import { useThread } from '@/shell/conversation';
import { type ServerQuery, useRefetchWhenVisible } from '@/ui/state';
import { deleteRecalledFiles } from '../attachments/attachmentFiles';
import { useMessagingEventStream } from '../events/useMessagingEvents';
import { refetchConversation } from './conversationRecords';

const CAPABILITIES_STALE_MS = 300_000;

/** Whether nothing has happened in a conversation but that this person has read it. */
const isOnlyRead = (before: MessagingConversation, now: MessagingConversation): boolean =>
  now.unreadCount < before.unreadCount &&
  JSON.stringify({ ...now, unreadCount: 0 }) === JSON.stringify({ ...before, unreadCount: 0 });

/** All that an open conversation knows of itself, kept up to date while it is `focused`. */
export function useConversation(userId: string, conversationRef: string, focused: boolean) {
  const params = { conversationRef };
  const record = useUserQuery('getMessagingConversation', {
    params,
    staleTime: 0,
    known() {
      const conversation = findInCachedLists(
        userId,
        'listMessagingConversations',
        ({ ref }) => ref === conversationRef,
      );
      return conversation && { conversation, messages: [], nextCursor: null };
    },
  });
  const newest = useUserQuery('listMessagingMessages', { params, staleTime: 0 });
  const capabilities = useUserQuery('getMessagingCapabilities', { staleTime: CAPABILITIES_STALE_MS });

  const thread = useThread(newest.data, async (cursor) => {
    const page = await callServer('listMessagingMessages', { params: { conversationRef, cursor } });
    deleteRecalledFiles(page.items);
    return page;
  });
  useEffect(() => deleteRecalledFiles(newest.data?.items ?? []), [newest.data]);

  const isLive = capabilities.data?.realtimeEnabled === true;
  const recordKey = userQuery(userId, 'getMessagingConversation', params).queryKey;
  const newestKey = userQuery(userId, 'listMessagingMessages', params).queryKey;
  const reread = () => refetchConversation(userId, conversationRef);
  useMessagingEventStream({
    enabled: focused && isLive,
    readsAtMount: 'listMessagingMessages',
    async reread(_userId, news) {
      const { queryClient } = services();
      const before = record.data?.conversation;
      // Where something is unread, a single event may be this person's own mark.
      if (news === 1 && before && before.unreadCount > 0) {
        await rereadNow(queryClient, recordKey);
        const now = queryClient.getQueryData(recordKey)?.conversation;
        if (now && isOnlyRead(before, now)) return;
        await rereadNow(queryClient, newestKey);
      } else await reread();
      // The news was of something else: of another conversation, or of a message further up.
      const isElsewhere = queryClient.getQueryData(newestKey) === newest.data;
      if (isElsewhere || news > 1) await thread.rereadOlder();
    },
  });

  // Without its capabilities the conversation would stay deaf.
  const missing = capabilities.data ? null : capabilities;
  /** The record and the newest messages as one: the page shows the conversation, or says why it cannot. */
  const query: ServerQuery = {
    data: record.data && newest.data,
    error: record.error ?? newest.error ?? missing?.error,
    failureReason: record.failureReason ?? newest.failureReason ?? missing?.failureReason,
    isFetching: record.isFetching || newest.isFetching || missing?.isFetching === true,
    isPaused: record.isPaused || newest.isPaused,
    dataUpdatedAt: newest.dataUpdatedAt,
    refetch: () =>
      refetchConversation(
        userId,
        conversationRef,
        ...(missing ? [queryKeys.userPrefix(userId, 'getMessagingCapabilities')] : []),
      ),
  };

  // Where live events are switched off, nobody tells of what was written meanwhile. At its opening it is read anyway.
  useRefetchWhenVisible({ ...query, isEnabled: !isLive && !query.isFetching });

  return {
    query,
    conversation: record.data?.conversation,
    messages: thread.messages,
    /** The newest of them, as the server gave them last. */
    newest: newest.data?.items ?? [],
    /** They may lack what the record counts as unread. */
    isBehind: newest.isFetching,
    older: thread.older,
    loadOlder: thread.loadOlder,
    onSeen: thread.onSeen,
    reread,
    changeMessages: thread.changeOlder,
    /** Whether the server drafts replies. */
    hasReplyDrafts: capabilities.data?.replyDraftEnabled === true,
  };
}

export type OpenConversation = ReturnType<typeof useConversation>;
