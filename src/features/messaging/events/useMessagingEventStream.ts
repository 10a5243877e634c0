import { useEffect, useEffectEvent, useState } from 'react';
import { queryKeys } from '@/core/cache/queryKeys';
import type { ServerOperation } from '@/core/contract/serverOperations';
import { refetchOneAtATime } from '@/core/refetchOneAtATime';
import { services, useCurrentUserId } from '@/core/services';
import type { CurrentUserId } from '@/core/session/currentUserId';
import { refetchUserRecords } from '@/core/userRecords';
import { useIsForeground } from '@/ui/hooks';
import { lastEventOf, subscribeMessagingEventStream } from './messagingEventStream';

/**
 * Returns the latest event whose changes are in the data that a component has when it mounts. Undefined while that data
 * is being fetched: the fetch may have started before the event.
 */
function lastEventAtMount(userId: CurrentUserId, fetchedAtMount: ServerOperation | undefined) {
  if (!userId || !fetchedAtMount) return undefined;
  const { queryClient, sse } = services();
  const isFetching = queryClient.isFetching({ queryKey: queryKeys.userPrefix(userId, fetchedAtMount) }) > 0;
  return isFetching ? undefined : lastEventOf({ sse }, userId);
}

/**
 * While `enabled` and in the foreground, calls `refetch` when the user's messages have changed, or may have: for
 * example when the app returns to the foreground. `eventCount` is infinite when events may have been missed.
 */
export function useMessagingEventStream({
  enabled,
  fetchedAtMount,
  lastEvent: known,
  refetch,
}: {
  enabled: boolean;
  /** The operation that the caller fetches whenever it is mounted. */
  fetchedAtMount?: ServerOperation;
  /** For data that was fetched earlier: the latest event that it includes. */
  lastEvent?: object;
  refetch(userId: string, eventCount: number): Promise<unknown>;
}): void {
  const userId = useCurrentUserId();
  const isForeground = useIsForeground();
  const [lastEvent] = useState(() => known ?? lastEventAtMount(userId, fetchedAtMount));
  const callRefetch = useEffectEvent(refetch);
  useEffect(() => {
    if (!enabled || !isForeground || !userId) return;
    return subscribeMessagingEventStream(
      services(),
      userId,
      refetchOneAtATime((eventCount) => callRefetch(userId, eventCount)),
      lastEvent,
    );
  }, [enabled, isForeground, userId, lastEvent]);
}

/** Keeps the lists of conversations and notices up to date. The unread counts are kept up to date for the whole app. */
export const useLiveConversationLists = (enabled: boolean): void =>
  useMessagingEventStream({
    enabled,
    fetchedAtMount: 'listMessagingConversations',
    refetch: (userId) => refetchUserRecords(userId, 'listMessagingConversations', 'listInboxThreads'),
  });
