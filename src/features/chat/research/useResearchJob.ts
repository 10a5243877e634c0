import { useEffect, useState } from 'react';
import { rereadInTurn } from '@/core/rereadInTurn';
import { useUserQuery } from '@/core/serverQueries';
import { services } from '@/core/services';
import { useIsForeground, useIsOnline } from '@/ui/hooks';
import { createResearchFeed } from './createResearchFeed';
import { rereadResearchJob } from './rereadResearch';
import { isOver } from './statusCopy';

/** One job as it goes on, until it has ended and is paid; then its report. */
export function useResearchJob(researchJobId: string) {
  const params = { researchJobId };
  const job = useUserQuery('getResearchJob', { params });
  const report = useUserQuery('getResearchReport', { params, enabled: job.data?.reportAvailable === true });

  const [feed] = useState(() =>
    createResearchFeed(
      researchJobId,
      rereadInTurn(() => rereadResearchJob(researchJobId)),
    ),
  );
  const isSeen = useIsForeground();
  const isOnline = useIsOnline();
  const isFollowed = isSeen && isOnline && job.data !== undefined && !isOver(job.data);
  useEffect(() => {
    if (isFollowed) return feed.listen(services());
  }, [feed, isFollowed]);

  return { job, report, feed };
}
