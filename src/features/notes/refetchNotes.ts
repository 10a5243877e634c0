import { refetchUserRecords } from '@/core/userRecords';

/**
 * After a write, also one that was refused or not answered: the server has the last word. The promise waits for the
 * note that is open.
 */
export function refetchNotes(userId: string): Promise<unknown> {
  refetchUserRecords(userId, 'listNotes', 'searchNotes');
  return refetchUserRecords(userId, 'getNote');
}
