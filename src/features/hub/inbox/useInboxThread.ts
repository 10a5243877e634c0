import { useEffect } from 'react';
import { useUserPages, useUserQuery } from '@/core/serverQueries';
import { findInCachedLists, refetchUserRecords } from '@/core/userRecords';
import { useMessagingEventStream } from '@/features/messaging/events/useMessagingEventStream';
import { useMarkRead } from '@/features/messaging/useMarkRead';
import { useIsForeground } from '@/ui/hooks';
import { markInboxThreadRead } from '../inboxRecords';
import { messagesIn } from './replies';

/** A thread with its messages. Refetches both after new events, and marks the thread as read while the user sees it. */
export function useInboxThread(threadId: string, focused: boolean) {
  const params = { threadId };
  const record = useUserQuery('getInboxThread', {
    params,
    staleTime: 0,
    getCached(userId) {
      const thread = findInCachedLists(userId, 'listInboxThreads', ({ id }) => id === threadId);
      return thread && { thread };
    },
  });
  const pages = useUserPages('listInboxMessages', { params, staleTime: 0 });
  useMessagingEventStream({
    enabled: focused,
    fetchedAtMount: 'listInboxMessages',
    refetch: (userId) => refetchUserRecords(userId, 'getInboxThread', 'listInboxMessages'),
  });

  const thread = record.data?.thread;
  const isVisible = useIsForeground() && focused;
  // Without an update time, the thread comes from the cached list, and its unread count may be stale.
  const hasUnread = isVisible && !!thread && thread.unreadCount > 0 && record.dataUpdatedAt > 0;
  // Messages that were fetched before the thread may lack its newest message.
  const areMessagesStale = pages.dataUpdatedAt < record.dataUpdatedAt;

  const { refetch } = pages;
  const mustRefetchMessages = hasUnread && areMessagesStale && !pages.isFetching && !pages.isError;
  useEffect(() => {
    if (mustRefetchMessages) refetch();
  }, [mustRefetchMessages, refetch]);

  // Marks the thread once each time that its record changes. Comparing times would not do: two messages may arrive in
  // the same second.
  useMarkRead(hasUnread && !areMessagesStale ? thread : undefined, () => markInboxThreadRead(threadId));

  return {
    record,
    thread,
    pages,
    messages: messagesIn(pages.data?.pages ?? []),
  };
}
