import { useEffect, useEffectEvent, useRef } from 'react';
import type { Note } from '@/core/contract/records/notes';
import { deselectNotes, updateSelection } from '../noteSelectionStore';
import { findDeletedNotes } from './findDeletedNotes';

interface ShownList {
  /** Identifies the list. */
  name: string;
  notes: readonly Note[];
  /** There are no further pages. */
  isWhole: boolean;
  /** A changed note may disappear from search results without having been deleted. */
  isSearch: boolean;
}

/**
 * Keeps the selection up to date with the list: selected notes get their newest versions, and deleted ones are
 * deselected.
 */
export function useSelectionUpdates({ name, notes, isWhole, isSearch }: ShownList): void {
  const previous = useRef<{ name: string; ids: string[] } | null>(null);
  const update = useEffectEvent(() => {
    const ids = notes.map(({ id }) => id);
    updateSelection(notes);
    if (previous.current?.name === name && !isSearch) {
      deselectNotes(findDeletedNotes(previous.current.ids, ids, isWhole));
    }
    previous.current = { name, ids };
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs whenever the list was fetched
  useEffect(() => update(), [notes]);
}
