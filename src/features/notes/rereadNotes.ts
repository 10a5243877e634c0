import { rereadUserRecords } from '@/core/userRecords';

/**
 * After a write, also one that was refused or not answered: the server has the last word. The promise waits for the
 * note that is open.
 */
export function rereadNotes(userId: string): Promise<unknown> {
  rereadUserRecords(userId, 'listNotes', 'searchNotes');
  return rereadUserRecords(userId, 'getNote');
}
