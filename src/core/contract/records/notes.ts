import type { PageRef } from '../pageRef';
import {
  cursor,
  flag,
  INVALID,
  id,
  listOf,
  name,
  number,
  optional,
  or,
  orNull,
  type Parsed,
  type Parser,
  record,
  text,
  typed,
  type Version,
  version,
} from '../parsers';
import type { DomainOperations } from './operationRecords';

/** The text from which an excerpt comes, with the proof that the server has sent it to the user. */
export interface PageCaptureLocator {
  schemaVersion: 'page-capture-locator-v1';
  pageRef: PageRef;
  contentLocale: string;
  variantKey?: string;
  chapterKey?: string;
  sectionKey?: string;
  captureRevision: string;
  captureProof: string;
  projectionVersion: 'plain-text-v1';
}

/** An excerpt and its position in the plain text. Offsets count Unicode code points; `end` is exclusive. */
export interface TextQuoteSelector {
  schemaVersion: 'text-quote-v1';
  blockKind: 'prose' | 'table';
  exact: string;
  prefix?: string;
  suffix?: string;
  start: number;
  end: number;
}

export interface SelectionExcerptRequest {
  capture: 'page_selection';
  source: PageCaptureLocator;
  selector: TextQuoteSelector;
}

export interface ManualNoteRequest {
  capture: 'manual';
  body: string;
  annotation?: string;
}

export type NoteKind = 'highlight' | 'comment' | 'ai_excerpt' | 'message' | 'manual_note';
export type NoteSourceType = 'page' | 'comment' | 'chat_message' | 'dm_message' | 'inbox_message' | 'manual';

/** A string, or a record that contains it as its status. Without a status, the source is available. */
const availability: Parser<string> = (value) => {
  const status = typeof value === 'object' && value !== null ? (value as { status?: unknown }).status : value;
  return status === undefined || status === null ? 'available' : text(status);
};

const note = record({
  id,
  body: or(text, ''),
  /** The beginning of a long body, for lists. */
  bodyPreview: orNull(text),
  /** What the user has added to the note. */
  annotation: orNull(text),
  /** Increases with every change. An update has to contain the version on which it is based. */
  contentVersion: version,
  source: or(record({ title: or(name, ''), availability: or(availability, 'unknown') }), {
    title: '',
    availability: 'available',
  }),
  capabilities: or(
    record({
      canResolveSource: or(flag, false),
      canDelete: or(flag, false),
      canAnnotate: or(flag, false),
    }),
    { canResolveSource: false, canDelete: false, canAnnotate: false },
  ),
});
/** A text that the user has written, or an excerpt that the user has saved. */
export type Note = Parsed<typeof note>;

/** A list cannot show anything for a note without text. */
const listedNote: Parser<Note> = (value) => {
  const read = note(value);
  return read !== INVALID && (read.body || read.bodyPreview) ? read : INVALID;
};
const notePage = record({ items: listOf(listedNote), nextCursor: cursor });

export interface NoteFilter {
  kinds?: NoteKind;
  sourceTypes?: NoteSourceType;
  sort?: 'newest';
  limit?: number;
  cursor?: string;
}

interface NoteSearch extends Omit<NoteFilter, 'kinds' | 'sourceTypes'> {
  query: string;
  kinds?: NoteKind[];
  sourceTypes?: NoteSourceType[];
}

const deletion = record({
  /** "active" when the note had been restored before the server responded. */
  state: or(text, 'deleted'),
  /** Restores the note within one minute. */
  undoToken: orNull(text),
  undoExpiresAt: orNull(text),
  deletedVersion: or(version, 0),
  canUndo: or(flag, false),
});

const exportJob = record({
  exportId: id,
  /** "NotesExportQueuedView", "…ReadyView", "…FailedView" or "…TerminalView". */
  status: or(text, ''),
  studyItemCount: or(number, 0),
  /** ISO 8601. */
  createdAt: or(text, ''),
  canRedeem: or(flag, false),
  /** Sent back unchanged. */
  artifactVersion: optional(version),
});
/** An archive with all notes of the user. The server creates it in the background. */
export type NotesExportJob = Parsed<typeof exportJob>;

const downloadSession = record({
  /** "NotesExportActiveDownloadSessionView" as long as the archive can be downloaded. */
  status: text,
  downloadSessionId: or(id, ''),
});
export type NotesExportDownloadSession = Parsed<typeof downloadSession>;

export const noteOperations = {
  createNote: { body: typed<SelectionExcerptRequest | ManualNoteRequest>(), response: typed<Note>() },
  listNotes: { query: typed<NoteFilter>(), response: notePage },
  searchNotes: { body: typed<NoteSearch>(), response: notePage },
  getNote: { response: note },
  updateNote: { body: typed<{ annotation: string | null; expectedVersion: Version }>() },
  /** A successful response means that the note is deleted, whatever its data says. */
  deleteNote: {
    response: or(deletion, {
      state: 'deleted',
      undoToken: null,
      undoExpiresAt: null,
      deletedVersion: 0,
      canUndo: false,
    }),
  },
  restoreNote: { body: typed<{ undoToken: string; expectedDeletedVersion: Version }>() },
  resolveNoteSource: {
    /** `href` is a page of the app when `linkKind` is "internal". */
    response: record({ status: text, href: orNull(text), linkKind: or(text, '') }),
  },
  listNotesExports: {
    query: typed<{ cursor?: string; limit?: number }>(),
    response: record({ jobs: listOf(exportJob), nextCursor: cursor }),
  },
  getNotesExport: { response: exportJob },
  createNotesExport: { body: typed<{ format: 'notes_export_v1' }>() },
  redeemNotesExport: { body: typed<{ artifactVersion?: Version }>(), response: downloadSession },
} satisfies DomainOperations;
