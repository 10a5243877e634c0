import type { Note, NoteKind, NoteSourceType, SelectionExcerptRequest } from '@/core/contract/records/notes';

export interface StoredNote {
  id: string;
  ownerId: string;
  kind: NoteKind;
  sourceType: NoteSourceType;
  /** Title of the source. */
  title: string;
  body: string;
  annotation: string | null;
  version: number;
  /** Epoch milliseconds. Every note has its own value, because it is the cursor of lists. */
  createdAt: number;
  /** The source: a page of the app, or another URL. */
  href: string | null;
  linkKind: 'internal' | 'external';
  availability: string;
  /** The note stays when the user deletes it, and the response says so. */
  returnsWhenDeleted: boolean;
  /** Set after a deletion. */
  deleted?: { undoToken: string; undoUntil: number };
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
