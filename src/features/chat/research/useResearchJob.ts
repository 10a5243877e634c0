import { fillPath } from '@/core/operations/pathGuard';
import { useUserQuery } from '@/core/serverQueries';
import { operationPath } from '@/core/services';
import { withoutDeletedRecord } from '@/ui/state/serverQuery';
import { useChangeStream } from '../useChangeStream';
import { refetchResearchJob } from './refetchResearch';
import { isSettled } from './statusCopy';

/**
 * A research job and its report. The job is refetched at every change, until it has ended and its credits are settled.
 */
export function useResearchJob(researchJobId: string) {
  const params = { researchJobId };
  // Another device may have deleted it.
  const job = withoutDeletedRecord(useUserQuery('getResearchJob', { params }));
  const report = useUserQuery('getResearchReport', { params, enabled: job.data?.reportAvailable === true });

  const isFollowed = job.data !== undefined && !isSettled(job.data);
  const stream = useChangeStream({
    operationId: 'streamResearchJobEvents',
    path: isFollowed ? fillPath(operationPath('streamResearchJobEvents'), params) : null,
    refetch: () => refetchResearchJob(researchJobId),
  });

  return { job, report, stream };
}
