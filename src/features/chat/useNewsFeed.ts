import { useEffect, useState } from 'react';
import { refetchOneAtATime } from '@/core/refetchOneAtATime';
import { services } from '@/core/services';
import { createNewsFeed, type NewsFeed } from '@/core/streams/createNewsFeed';
import { useIsForeground, useIsOnline } from '@/ui/hooks';

interface NewsFeedOptions {
  operationId: Parameters<typeof createNewsFeed>[0];
  /** With its query; null while there is nothing to follow. */
  path: string | null;
  /** Of the first drawing. What it reads stays the same for as long as the screen does. */
  reread: () => Promise<unknown>;
}

/** Reads again whenever something has happened, or may have, while the app is seen and has a network. */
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
