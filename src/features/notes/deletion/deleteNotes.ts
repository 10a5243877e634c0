import { callServer } from '@/core/callServer';
import type { Version } from '@/core/contract/read';
import { isApiError, isGone, isUnreachable, wasNeverSent } from '@/core/operations';
import { newIdempotencyKey } from '@/core/operations/idempotencyKey';
import type { NoteVersion } from '../noteSelectionStore';

/** Takes one deletion back. */
export interface Undo {
  id: string;
  undoToken: string;
  deletedVersion: Version;
  /** When the server stops taking it, if it says so. */
  expiresAt: number;
  key: string;
}

export type DeletionOutcome =
  | { kind: 'deleted'; id: string; undo: Undo | null }
  /** The server has brought it back at once. */
  | { kind: 'returned' }
  /** Changed elsewhere since it was loaded. */
  | { kind: 'changed' }
  /** Without an error nothing was tried. */
  | { kind: 'failed'; error?: unknown };

/** The server knows nothing of it any more. */
const isDeleted = (id: string): Promise<boolean> =>
  callServer('getNote', { params: { id } }).then(() => false, isGone);

async function deleteNote({ id, contentVersion }: NoteVersion): Promise<DeletionOutcome> {
  try {
    const { state, canUndo, undoToken, undoExpiresAt, deletedVersion } = await callServer('deleteNote', {
      params: { id },
      ifMatch: contentVersion,
    });
    if (state === 'active') return { kind: 'returned' };
    const expiresAt = Date.parse(undoExpiresAt ?? '') || Number.POSITIVE_INFINITY;
    const undo =
      canUndo && undoToken ? { id, undoToken, deletedVersion, expiresAt, key: newIdempotencyKey() } : null;
    return { kind: 'deleted', id, undo };
  } catch (error) {
    if (isApiError(error) && error.status === 409) return { kind: 'changed' };
    const isUnclear = isApiError(error) ? error.status >= 500 : !wasNeverSent(error);
    if (isGone(error) || (isUnclear && (await isDeleted(id)))) return { kind: 'deleted', id, undo: null };
    return { kind: 'failed', error };
  }
}

/**
 * Deletes one note after the other, as long as the server can be reached and `isStillTheirs`: requests are made in the
 * name of whoever is signed in. Never rejects.
 */
export async function deleteNotes(
  notes: readonly NoteVersion[],
  isStillTheirs: () => boolean,
  onOutcome: (outcome: DeletionOutcome) => void,
): Promise<DeletionOutcome[]> {
  const outcomes: DeletionOutcome[] = [];
  for (const note of notes) {
    if (!isStillTheirs()) break;
    const outcome = await deleteNote(note);
    outcomes.push(outcome);
    onOutcome(outcome);
    if (outcome.kind === 'failed' && isUnreachable(outcome.error)) break;
  }
  const left = notes.slice(outcomes.length).map((): DeletionOutcome => ({ kind: 'failed' }));
  return [...outcomes, ...left];
}

export type UndoOutcome = 'restored' | 'expired' | 'failed';

export const restoreNote = ({ id, undoToken, deletedVersion, key }: Undo): Promise<UndoOutcome> =>
  callServer('restoreNote', {
    params: { id },
    key,
    body: { undoToken, expectedDeletedVersion: deletedVersion },
  }).then(
    () => 'restored',
    (error) => (isApiError(error) && error.status === 410 ? 'expired' : 'failed'),
  );
