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
  reread: () => Promise<unknown>;
}

/**
 * Calls `refetch` after every event, and when events may have been missed. Connected only while the app is in the
 * foreground and online.
 */
export function useNewsFeed({ operationId, path, reread }: NewsFeedOptions): NewsFeed {
  const [feed] = useState(() => createNewsFeed(operationId, refetchOneAtATime(reread)));
  const isSeen = useIsForeground();
  const isOnline = useIsOnline();
  const followed = isSeen && isOnline ? path : null;
  useEffect(() => {
    if (followed !== null) return feed.listen(services().sse, followed);
  }, [feed, followed]);
  return feed;
}
