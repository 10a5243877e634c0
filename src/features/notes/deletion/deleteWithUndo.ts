import { createStore } from 'zustand/vanilla';
import { services } from '@/core/services';
import { principalOf } from '@/core/session/principal';
import { showToast, type ToastAction } from '@/ui/toastStore';
import { dropNote } from '../dropNote';
import type { NoteVersion } from '../noteSelectionStore';
import { rereadNotes } from '../rereadNotes';
import { type DeletionOutcome, deleteNotes, restoreNote, type Undo } from './deleteNotes';
import { deletionWords, undoWords } from './deletionWords';

/** How long the undo is offered. The server takes one for much longer, since many notes take their time. */
export const UNDO_WINDOW_MS = 5000;

/** One deletion at a time: the undo of the first would go with the toast of the second. */
export const deletionStore = createStore(() => ({ isRunning: false }));

const offer = (message: string, action: ToastAction) =>
  showToast(message, { action, durationMs: UNDO_WINDOW_MS });

/** Deletes notes, says what came of it and offers to take it back. Gives the number of those that are gone. */
export async function deleteWithUndo(
  notes: readonly NoteVersion[],
  { isSelection = false } = {},
): Promise<number> {
  const { session } = services();
  const userId = principalOf(session);
  const isStillTheirs = () => principalOf(session) === userId;
  if (!userId || deletionStore.getState().isRunning) return 0;

  const settle = (outcome: DeletionOutcome) => {
    if (outcome.kind === 'deleted') dropNote(userId, outcome.id);
  };
  deletionStore.setState({ isRunning: true });
  const outcomes = await deleteNotes(notes, isStillTheirs, settle);
  deletionStore.setState({ isRunning: false });
  if (!isStillTheirs()) return 0;

  const undos = outcomes.flatMap((outcome) => (outcome.kind === 'deleted' && outcome.undo) || []);
  const message = deletionWords(outcomes, isSelection);
  if (undos.length > 0) offer(message, { label: '撤销', onPress: () => takeBack(undos) });
  else showToast(message);
  rereadNotes(userId);
  return outcomes.filter(({ kind }) => kind === 'deleted').length;

  async function takeBack(taken: readonly Undo[]) {
    if (!userId || !isStillTheirs()) return;
    const results = await Promise.all(taken.map(restoreNote));
    if (!isStillTheirs()) return;
    const failed = taken.filter((_, index) => results[index] === 'failed');
    const words = undoWords(results);
    // The notes are not lost yet: the same undo can be sent again.
    if (failed.length > 0) offer(words, { label: '重试', onPress: () => takeBack(failed) });
    else showToast(words);
    rereadNotes(userId);
  }
}
