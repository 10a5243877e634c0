import type { Note } from '@/core/contract/records/notes';
import { userQuery } from '@/core/serverQueries';
import { services } from '@/core/services';
import { findInCachedLists, updateCachedLists } from '@/core/userRecords';
import { leaveSelection } from './noteSelectionStore';

/** The note as a list has it, which is its whole text. */
export function listedNote(userId: string, id: string): Note | undefined {
  const isIt = (note: Note) => note.id === id && note.body !== '';
  return findInCachedLists(userId, 'listNotes', isIt) ?? findInCachedLists(userId, 'searchNotes', isIt);
}

/** A deleted note is gone from the screen at once, and not only when its lists have been read again. */
export function removeNoteFromCache(userId: string, id: string): void {
  const isIt = (note: Note) => note.id === id;
  leaveSelection([id]);
  services().queryClient.removeQueries({ queryKey: userQuery(userId, 'getNote', { id }).queryKey });
  updateCachedLists(userId, 'listNotes', isIt, () => null);
  updateCachedLists(userId, 'searchNotes', isIt, () => null);
}
