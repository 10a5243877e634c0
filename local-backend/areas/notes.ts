/*
 * Stores notes made from text selected on a page. A request has to pass the checks for its header
 * and kind, then the excerpt is looked up in its source, and only then is the note kept.
 */
import { randomUUID } from 'node:crypto';
import type { Note, SelectionExcerptRequest } from '@/core/contract/records/notes';
import { defineArea, remember } from '../area';
import { invalid } from '../operation';
import { findExcerpt } from './captures';

export interface StoredNote {
  ownerId: string;
  note: Note;
  createdAt: number;
  /** Where an excerpt stands. */
  excerpt?: SelectionExcerptRequest;
}

/** Everybody's notes by their id, oldest first. */
export const notes = remember(() => new Map<string, StoredNote>());

export const noteArea = defineArea({
  state: notes,
  handlers: {
    createNote({ body, headers, account, state, now }) {
      if (!headers.get('idempotency-key')) throw invalid({ 'Idempotency-Key': 'is missing' });
      if (body?.capture !== 'page_selection') throw invalid({ capture: 'is not known' });
      // The title comes from the source that was found, not from the request.
      const { title } = findExcerpt({ state, account, now }, body);
      const note: Note = {
        id: randomUUID(),
        body: body.selector.exact,
        annotation: null,
        contentVersion: 1,
        source: { title, availability: 'available' },
        capabilities: { canResolveSource: true, canDelete: true, canAnnotate: true },
      };
      // The map keeps the order of insertion, which makes the list of saved notes run from oldest
      // to newest. The request is kept whole, as the excerpt's position.
      notes(state).set(note.id, { ownerId: account.id, note, createdAt: now, excerpt: body });
      return note;
    },
  },
  controls: {
    savedNotes: (state): StoredNote[] => [...notes(state).values()],
  },
});
