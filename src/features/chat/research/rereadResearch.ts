import { reread } from '@/core/cache/reread';
import { rereadUserRecords } from '@/core/cache/rereadUserRecords';
import { userQuery } from '@/core/serverQueries';
import { services } from '@/core/services';
import { principalOf } from '@/core/session/principal';

/** The list of jobs, and those among the messages. */
export async function rereadResearchLists(): Promise<void> {
  const { queryClient, session } = services();
  const userId = principalOf(session);
  if (userId) await rereadUserRecords(queryClient, userId, 'listResearchJobs');
}

/** Reads one job again, and the lists too when it has come to another state. */
export async function rereadResearchJob(researchJobId: string): Promise<void> {
  const { queryClient, session } = services();
  const userId = principalOf(session);
  if (!userId) return;
  const { queryKey } = userQuery(userId, 'getResearchJob', { researchJobId });
  const before = queryClient.getQueryData(queryKey)?.status;
  await reread(queryClient, queryKey);
  if (queryClient.getQueryData(queryKey)?.status !== before) rereadResearchLists();
}
