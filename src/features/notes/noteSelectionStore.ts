import { createStore } from 'zustand/vanilla';
import type { Version } from '@/core/contract/parsers';

/** The version lets the server reject a change to a note that has changed elsewhere. */
export interface NoteVersion {
  id: string;
  contentVersion: Version;
}

/** The selected notes, in the order of selection. They stay selected when a filter hides them. */
export const noteSelectionStore = createStore(() => ({ notes: [] as readonly NoteVersion[] }));

const change = (next: (notes: readonly NoteVersion[]) => readonly NoteVersion[]) =>
  noteSelectionStore.setState(({ notes }) => ({ notes: next(notes) }));

export const clearSelection = () => change(() => []);

export const toggleNote = ({ id, contentVersion }: NoteVersion) =>
  change((notes) =>
    notes.some((note) => note.id === id)
      ? notes.filter((note) => note.id !== id)
      : [...notes, { id, contentVersion }],
  );

/** For deleted notes. */
export const deselectNotes = (ids: readonly string[]) =>
  change((notes) =>
    notes.some(({ id }) => ids.includes(id)) ? notes.filter(({ id }) => !ids.includes(id)) : notes,
  );

const isNewer = (version: Version, before: Version) =>
  typeof version === 'number' && typeof before === 'number' ? version > before : version !== before;

/** Replaces the versions of selected notes by newer ones that were loaded. */
export const updateSelection = (loaded: readonly NoteVersion[]) =>
  change((notes) => {
    const newer = notes.map((note) => {
      const now = loaded.find(({ id }) => id === note.id);
      return now && isNewer(now.contentVersion, note.contentVersion)
        ? { id: now.id, contentVersion: now.contentVersion }
        : note;
    });
    return newer.some((note, index) => note !== notes[index]) ? newer : notes;
  });
