import { refetchUserRecords } from '@/core/userRecords';

/**
 * Refetches the open note and all lists of notes. Call this after every write, even if it was rejected or its response
 * was lost. The promise resolves when the open note has loaded; the lists may take longer.
 */
export function refetchNotes(userId: string): Promise<unknown> {
  refetchUserRecords(userId, 'listNotes', 'searchNotes');
  return refetchUserRecords(userId, 'getNote');
}
