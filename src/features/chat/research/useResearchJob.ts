import { fillPath } from '@/core/operations';
import { useUserQuery } from '@/core/serverQueries';
import { operationPath } from '@/core/services';
import { withoutDeletedRecord } from '@/ui/state';
import { useNewsFeed } from '../useNewsFeed';
import { refetchResearchJob } from './refetchResearch';
import { isSettled } from './statusCopy';

/** A job, which is updated until it is settled, and its report. */
export function useResearchJob(researchJobId: string) {
  const params = { researchJobId };
  // Another device may have deleted it.
  const job = withoutDeletedRecord(useUserQuery('getResearchJob', { params }));
  const report = useUserQuery('getResearchReport', { params, enabled: job.data?.reportAvailable === true });

  const isFollowed = job.data !== undefined && !isSettled(job.data);
  const feed = useNewsFeed({
    operationId: 'streamResearchJobEvents',
    path: isFollowed ? fillPath(operationPath('streamResearchJobEvents'), params) : null,
    refetch: () => refetchResearchJob(researchJobId),
  });

  return { job, report, feed };
}
