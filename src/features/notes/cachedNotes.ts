import type { Note } from '@/core/contract/records/notes';
import { userQuery } from '@/core/serverQueries';
import { services } from '@/core/services';
import { findInCachedLists, updateCachedLists } from '@/core/userRecords';
import { deselectNotes } from './noteSelectionStore';

/** Finds a note in the cached lists. Skips notes without a body, for which the list has only a preview. */
export function findCachedNote(userId: string, id: string): Note | undefined {
  const isMatch = (note: Note) => note.id === id && note.body !== '';
  return findInCachedLists(userId, 'listNotes', isMatch) ?? findInCachedLists(userId, 'searchNotes', isMatch);
}

/** Removes a deleted note from the screen at once, before the lists are refetched. */
export function removeNoteFromCache(userId: string, id: string): void {
  const isMatch = (note: Note) => note.id === id;
  deselectNotes([id]);
  services().queryClient.removeQueries({ queryKey: userQuery(userId, 'getNote', { id }).queryKey });
  updateCachedLists(userId, 'listNotes', isMatch, () => null);
  updateCachedLists(userId, 'searchNotes', isMatch, () => null);
}
