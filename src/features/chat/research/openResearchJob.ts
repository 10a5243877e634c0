import type { ResearchJob } from '@/core/contract/records/research';
import { userQuery } from '@/core/serverQueries';
import { services } from '@/core/services';
import { principalOf } from '@/core/session/principal';
import { pushScreen } from '@/shell/openScreen';

/** Opens a job with what is known of it. Its screen reads what is new. */
export function openResearchJob(job: ResearchJob): void {
  const { queryClient, session } = services();
  const researchJobId = job.id;
  const userId = principalOf(session);
  if (userId) {
    const { queryKey } = userQuery(userId, 'getResearchJob', { researchJobId });
    queryClient.setQueryData(queryKey, (known) => known ?? job, { updatedAt: 0 });
  }
  pushScreen('RESEARCH_JOB', { researchJobId });
}
