import { callServer } from '@/core/callServer';
import type { Version } from '@/core/contract/parsers';
import type { Note } from '@/core/contract/records/notes';
import type { WithIdempotencyKey } from '@/core/operations/createIdempotencyKeys';
import { userQuery } from '@/core/serverQueries';
import { services } from '@/core/services';
import { fetchRecord, wasSavedDespiteError } from '@/core/userRecords';
import { refetchNotes } from '../refetchNotes';

const noteQueryKey = (userId: string, id: string) => userQuery(userId, 'getNote', { id }).queryKey;

/**
 * The version that a change is based on. If the refetch after the last save failed, fetches the current version. If the
 * annotation was changed elsewhere meanwhile, returns the old version, so that the server rejects the change.
 */
async function versionOf(userId: string, note: Note): Promise<Version> {
  const isFresh = !services().queryClient.getQueryState(noteQueryKey(userId, note.id))?.isInvalidated;
  const now = isFresh ? note : await fetchRecord(userId, 'getNote', { id: note.id });
  return now?.annotation === note.annotation ? now.contentVersion : note.contentVersion;
}

/** Rejects unless the server has the annotation. When the response is lost, the refetched note decides. */
export async function saveAnnotation(
  userId: string,
  note: Note,
  annotation: string | null,
  withKey: WithIdempotencyKey,
): Promise<void> {
  const { queryClient } = services();
  const params = { id: note.id };
  const queryKey = noteQueryKey(userId, note.id);
  const body = { annotation, expectedVersion: await versionOf(userId, note) };
  try {
    await withKey(body, (key) => callServer('updateNote', { params, key, body }));
  } catch (error) {
    if (!(await wasSavedDespiteError(error, userId, 'getNote', { annotation }, params))) {
      await refetchNotes(userId);
      throw error;
    }
  }
  // Show the saved annotation, even if the refetch fails.
  queryClient.setQueryData<Note>(queryKey, (now) => now && { ...now, annotation });
  await refetchNotes(userId);
}
