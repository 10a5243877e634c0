import type { Note, NoteKind, NoteSourceType, SelectionExcerptRequest } from '@/core/contract/records/notes';

export interface StoredNote {
  id: string;
  ownerId: string;
  kind: NoteKind;
  sourceType: NoteSourceType;
  /** Of the place that it is from. */
  title: string;
  body: string;
  annotation: string | null;
  version: number;
  /** Epoch milliseconds. No two notes have the same, so that a list can go on behind any of them. */
  createdAt: number;
  /** Where it stands: a page of the app, or another address. */
  href: string | null;
  linkKind: 'internal' | 'external';
  availability: string;
  /** Deleting it does nothing for long. */
  returnsWhenDeleted: boolean;
  /** Missing while it is there. */
  deleted?: { undoToken: string; undoUntil: number };
  /** Of words taken from a text. */
  excerpt?: SelectionExcerptRequest;
}

const PREVIEW_LENGTH = 120;

export function toNote({ id, body, annotation, version, title, availability, sourceType }: StoredNote): Note {
  return {
    id,
    body,
    bodyPreview: body.length > PREVIEW_LENGTH ? `${body.slice(0, PREVIEW_LENGTH)}…` : null,
    annotation,
    contentVersion: version,
    source: { title, availability },
    capabilities: { canResolveSource: sourceType !== 'manual', canDelete: true, canAnnotate: true },
  };
}
