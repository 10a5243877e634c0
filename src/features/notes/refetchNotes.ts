import { refetchUserRecords } from '@/core/userRecords';

/**
 * Call this after every write, even if it was rejected or its response was lost. The promise waits only for the open
 * note.
 */
export function refetchNotes(userId: string): Promise<unknown> {
  refetchUserRecords(userId, 'listNotes', 'searchNotes');
  return refetchUserRecords(userId, 'getNote');
}
