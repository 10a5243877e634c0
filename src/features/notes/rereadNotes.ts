import { rereadUserRecords } from '@/core/cache/rereadUserRecords';
import { services } from '@/core/services';

/**
 * After a write, also one that was refused or not answered: the server has the last word. The promise waits for the
 * note that is open.
 */
export function rereadNotes(userId: string): Promise<unknown> {
  const { queryClient } = services();
  rereadUserRecords(queryClient, userId, 'listNotes', 'searchNotes');
  return rereadUserRecords(queryClient, userId, 'getNote');
}
