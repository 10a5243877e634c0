import { callServer } from '@/core/callServer';
import type { Version } from '@/core/contract/read';
import type { Note } from '@/core/contract/records/notes';
import type { createIdempotencyKeys } from '@/core/operations/createIdempotencyKeys';
import { userQuery } from '@/core/serverQueries';
import { services } from '@/core/services';
import { fetchRecord } from '@/core/userRecords';
import { refetchNotes } from '../refetchNotes';

const cached = (userId: string, id: string) => userQuery(userId, 'getNote', { id }).queryKey;

/**
 * The version that a change is made to. After a save whose note could not be read again nobody knows it, and
 * it is asked for: what was written elsewhere meanwhile is still not written over.
 */
async function versionOf(userId: string, note: Note): Promise<Version> {
  const isKnown = !services().queryClient.getQueryState(cached(userId, note.id))?.isInvalidated;
  const now = isKnown ? note : await fetchRecord(userId, 'getNote', { id: note.id });
  return now?.annotation === note.annotation ? now.contentVersion : note.contentVersion;
}

/** Fails unless the server has it, also when its answer was lost. */
export async function saveAnnotation(
  userId: string,
  note: Note,
  annotation: string | null,
  withKey: ReturnType<typeof createIdempotencyKeys>,
): Promise<void> {
  const { queryClient } = services();
  const params = { id: note.id };
  const queryKey = cached(userId, note.id);
  const body = { annotation, expectedVersion: await versionOf(userId, note) };
  try {
    await withKey(body, (key) => callServer('updateNote', { params, key, body }));
  } catch (error) {
    await refetchNotes(userId);
    if (queryClient.getQueryData<Note>(queryKey)?.annotation !== annotation) throw error;
    return;
  }
  // It is saved, whether the note can be read again or not.
  queryClient.setQueryData<Note>(queryKey, (now) => now && { ...now, annotation });
  await refetchNotes(userId);
}
