import { useEffect, useEffectEvent, useRef } from 'react';
import type { Note } from '@/core/contract/records/notes';
import { leaveSelection, updateSelection } from '../noteSelectionStore';
import { findDeletedNotes } from './findDeletedNotes';

interface ShownList {
  /** Tells one list from another. */
  name: string;
  notes: readonly Note[];
  /** Whether there are no further pages. */
  isWhole: boolean;
  /** A changed note may leave the answer to a search. */
  isSearch: boolean;
}

/**
 * What the list has of the selected notes, the selection has too: their newest versions, and not those that
 * are gone.
 */
export function useSelectionUpdates({ name, notes, isWhole, isSearch }: ShownList): void {
  const before = useRef<{ name: string; ids: string[] } | null>(null);
  const follow = useEffectEvent(() => {
    const ids = notes.map(({ id }) => id);
    updateSelection(notes);
    if (before.current?.name === name && !isSearch) {
      leaveSelection(findDeletedNotes(before.current.ids, ids, isWhole));
    }
    before.current = { name, ids };
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: whenever the list has been read
  useEffect(() => follow(), [notes]);
}
