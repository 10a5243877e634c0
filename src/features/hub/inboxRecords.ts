import { rereadUserRecords } from '@/core/cache/rereadUserRecords';
import { callServer } from '@/core/callServer';
import { services } from '@/core/services';
import { principalOf } from '@/core/session/principal';

/** Reads again whatever shows the person's notices and tickets. */
export async function rereadInbox(): Promise<void> {
  const { queryClient, session } = services();
  const userId = principalOf(session);
  if (!userId) return;
  await rereadUserRecords(queryClient, userId, 'getInboxSummary', 'listInboxThreads', 'getInboxThread');
}

export async function markInboxThreadRead(threadId: string): Promise<void> {
  await callServer('markInboxThreadRead', { params: { threadId } });
  await rereadInbox();
}
