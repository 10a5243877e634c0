import { useEffect } from 'react';
import { rereadUserRecords } from '@/core/cache/rereadUserRecords';
import { useUserQuery } from '@/core/serverQueries';
import { services } from '@/core/services';
import { useMessagingEventStream } from '@/features/messaging/events/useMessagingEvents';
import { shellStore } from '@/shell/shellStore';

/** Keeps the badge of the messages tab in step with the server, for one person. */
export function UnreadBadgeLifecycle() {
  const conversations = useUserQuery('getMessagingSummary').data?.totalUnreadConversations;
  const notices = useUserQuery('getInboxSummary').data?.unreadThreads;
  useMessagingEventStream({
    enabled: true,
    reread: (userId) =>
      rereadUserRecords(services().queryClient, userId, 'getMessagingSummary', 'getInboxSummary'),
  });

  useEffect(() => {
    if (conversations === undefined || notices === undefined) return;
    shellStore.getState().setChatUnread(Math.max(0, conversations) + Math.max(0, notices));
  }, [conversations, notices]);
  useEffect(() => () => shellStore.getState().setChatUnread(0), []);
  return null;
}
