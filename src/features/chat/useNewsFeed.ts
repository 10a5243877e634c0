import { useEffect, useState } from 'react';
import { refetchOneAtATime } from '@/core/refetchOneAtATime';
import { services } from '@/core/services';
import { createNewsFeed, type NewsFeed } from '@/core/streams/createNewsFeed';
import { useIsForeground, useIsOnline } from '@/ui/hooks';

interface NewsFeedOptions {
  operationId: Parameters<typeof createNewsFeed>[0];
  /** Includes the query. Null while there is nothing to follow. */
  path: string | null;
  /** Only the function of the first render is used. */
  refetch: () => Promise<unknown>;
}

/**
 * Calls `refetch` after every event, and when events may have been missed. Connected only while the app is in the
 * foreground and online.
 */
export function useNewsFeed({ operationId, path, refetch }: NewsFeedOptions): NewsFeed {
  const [feed] = useState(() => createNewsFeed(operationId, refetchOneAtATime(refetch)));
  const isForeground = useIsForeground();
  const isOnline = useIsOnline();
  const activePath = isForeground && isOnline ? path : null;
  useEffect(() => {
    if (activePath !== null) return feed.listen(services().sse, activePath);
  }, [feed, activePath]);
  return feed;
}
