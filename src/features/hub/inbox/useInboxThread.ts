import { useEffect } from 'react';
import { useUserPages, useUserQuery } from '@/core/serverQueries';
import { findInCachedLists, refetchUserRecords } from '@/core/userRecords';
import { useMessagingEventStream } from '@/features/messaging/events/useMessagingEvents';
import { useMarkRead } from '@/features/messaging/useMarkRead';
import { useIsForeground } from '@/ui/hooks';
import { markInboxThreadRead } from '../inboxRecords';
import { messagesIn } from './replies';

/** A thread with its messages, kept up to date and marked as read while somebody is looking. */
export function useInboxThread(threadId: string, focused: boolean) {
  const params = { threadId };
  const record = useUserQuery('getInboxThread', {
    params,
    staleTime: 0,
    known(userId) {
      const thread = findInCachedLists(userId, 'listInboxThreads', ({ id }) => id === threadId);
      return thread && { thread };
    },
  });
  const pages = useUserPages('listInboxMessages', { params, staleTime: 0 });
  useMessagingEventStream({
    enabled: focused,
    readsAtMount: 'listInboxMessages',
    reread: (userId) => refetchUserRecords(userId, 'getInboxThread', 'listInboxMessages'),
  });

  const thread = record.data?.thread;
  const isLooking = useIsForeground() && focused;
  // What only a list has said may be old.
  const hasNews = isLooking && !!thread && thread.unreadCount > 0 && record.dataUpdatedAt > 0;
  // Messages that were read before the thread may lack the one that is new in it.
  const isBehind = pages.dataUpdatedAt < record.dataUpdatedAt;

  const { refetch } = pages;
  const mustReadOn = hasNews && isBehind && !pages.isFetching && !pages.isError;
  useEffect(() => {
    if (mustReadOn) refetch();
  }, [mustReadOn, refetch]);

  // As long as the server says the same, once is enough. Two messages may have come in the same second.
  useMarkRead(hasNews && !isBehind ? thread : undefined, () => markInboxThreadRead(threadId));

  return {
    record,
    thread,
    pages,
    messages: messagesIn(pages.data?.pages ?? []),
  };
}
