import { callServer } from '@/core/callServer';
import type { Version } from '@/core/contract/parsers';
import { isApiError, isNotFound, isUnreachable, wasNeverSent } from '@/core/operations';
import { newIdempotencyKey } from '@/core/operations/idempotencyKey';
import type { NoteVersion } from '../noteSelectionStore';

/** The data that the server needs to undo a deletion. */
export interface Undo {
  id: string;
  undoToken: string;
  deletedVersion: Version;
  /** When the server stops accepting the undo, in epoch milliseconds. Infinite if the server does not say. */
  expiresAt: number;
  key: string;
}

export type DeletionOutcome =
  | { kind: 'deleted'; id: string; undo: Undo | null }
  /** The note was deleted, but it had been restored before the server responded. */
  | { kind: 'restored' }
  /** The note has changed elsewhere since it was loaded. */
  | { kind: 'changed' }
  /** `error` is missing when no request was sent. */
  | { kind: 'failed'; error?: unknown };

const isDeleted = (id: string): Promise<boolean> =>
  callServer('getNote', { params: { id } }).then(() => false, isNotFound);

async function deleteNote({ id, contentVersion }: NoteVersion): Promise<DeletionOutcome> {
  try {
    const { state, canUndo, undoToken, undoExpiresAt, deletedVersion } = await callServer('deleteNote', {
      params: { id },
      ifMatch: contentVersion,
    });
    if (state === 'active') return { kind: 'restored' };
    const expiresAt = Date.parse(undoExpiresAt ?? '') || Number.POSITIVE_INFINITY;
    const undo =
      canUndo && undoToken ? { id, undoToken, deletedVersion, expiresAt, key: newIdempotencyKey() } : null;
    return { kind: 'deleted', id, undo };
  } catch (error) {
    if (isApiError(error) && error.status === 409) return { kind: 'changed' };
    const isUnclear = !wasNeverSent(error) && !(isApiError(error) && error.status < 500);
    if (isNotFound(error) || (isUnclear && (await isDeleted(id)))) return { kind: 'deleted', id, undo: null };
    return { kind: 'failed', error };
  }
}

/**
 * Deletes notes one by one. Stops when the server cannot be reached, or when `isSameUser` returns false, because
 * requests are sent for the current user. Never rejects.
 */
export async function deleteNotes(
  notes: readonly NoteVersion[],
  isSameUser: () => boolean,
  onOutcome: (outcome: DeletionOutcome) => void,
): Promise<DeletionOutcome[]> {
  const outcomes: DeletionOutcome[] = [];
  for (const note of notes) {
    if (!isSameUser()) break;
    const outcome = await deleteNote(note);
    outcomes.push(outcome);
    onOutcome(outcome);
    if (outcome.kind === 'failed' && isUnreachable(outcome.error)) break;
  }
  const notTried = notes.slice(outcomes.length).map((): DeletionOutcome => ({ kind: 'failed' }));
  return [...outcomes, ...notTried];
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
