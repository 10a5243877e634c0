/*
 * Keeps the notes of all users in one map for each state, fills it with the samples for one user,
 * and answers the operations on it. Reads go from notesOf, which sorts and hides deleted notes,
 * through pageOf to toNote, which builds the answer. The update, delete and restore handlers find
 * the stored object, compare its version with the one the caller expects, then change it in place
 * and raise the version. Deletion by the user only marks a note, so that restoreNote can bring it
 * back within the undo period.
 */
import { randomUUID } from 'node:crypto';
import type { SelectionExcerptRequest } from '@/core/contract/records/notes';
import { type Account, findSampleUser } from '../../accounts';
import { defineArea, defineState } from '../../area';
import type { OperationRequest } from '../../operation';
import { HttpProblem, invalid, notFound } from '../../problems';
import { optionalText, requiredText } from '../../requiredText';
import type { State } from '../../state';
import { findExcerpt } from '../captures';
import { addressOfText } from './addressOfText';
import { SAMPLE_NOTES } from './sampleNotes';
import { type StoredNote, toNote } from './storedNote';

/**
 * Used when the limit is missing, zero or not a number. The upper bound of 100 is in pageOf.
 */
const PAGE_SIZE = 20;
const MAX_LENGTH = 20_000;
const UNDO_MS = 60_000;
const HOUR_MS = 60 * 60 * 1000;

/**
 * Only the text is required, because createNote has a default for the other mandatory fields.
 */
type NewNote = Pick<StoredNote, 'body'> & Partial<StoredNote>;

/**
 * The position of a sample sets its age: the first is 3 hours old, the second 22, the third 41.
 * This keeps the order of the list and gives the samples distinct times, which the cursor of
 * pageOf needs.
 */
export const notes = defineState((state) => {
  const all = new Map<string, StoredNote>();
  const lin = findSampleUser(state.accounts, 'lin');
  const now = state.now();
  SAMPLE_NOTES.forEach((sample, index) => {
    const note = createNote({ ownerId: lin.id, createdAt: now - (index * 19 + 3) * HOUR_MS, ...sample });
    all.set(note.id, note);
  });
  return all;
});

/**
 * The given fields come last and replace the defaults. The empty owner and the zero time are
 * placeholders, which the callers here fill in.
 */
export function createNote(note: NewNote): StoredNote {
  return {
    id: randomUUID(),
    ownerId: '',
    kind: 'manual_note',
    sourceType: 'manual',
    title: '手记',
    annotation: null,
    version: 1,
    createdAt: 0,
    href: null,
    linkKind: 'internal',
    availability: 'available',
    returnsWhenDeleted: false,
    ...note,
  };
}

/** The notes of a user, newest first. */
export const notesOf = (state: State, owner: Account): StoredNote[] =>
  [...notes(state).values()]
    .filter(({ ownerId, deleted }) => ownerId === owner.id && !deleted)
    .sort((a, b) => b.createdAt - a.createdAt);

/**
 * The time is moved past the newest visible note if the clock has not advanced: with the newest at
 * 5000 and now at 5000, the note gets 5001. With equal times, a page that ends between two notes
 * would lose the second. Owner and time follow the spread, so the passed note cannot set them.
 */
function saveNote(state: State, owner: Account, now: number, note: NewNote): StoredNote {
  const newest = notesOf(state, owner)[0]?.createdAt ?? 0;
  const saved = createNote({ ...note, ownerId: owner.id, createdAt: Math.max(now, newest + 1) });
  notes(state).set(saved.id, saved);
  return saved;
}

/**
 * A note of another user gives the same error as an unknown ID. Deleted notes are returned too,
 * because restoreNote needs them. The result is the stored object itself, so changing it needs no
 * further call of set.
 */
function findNote({
  param,
  state,
  account,
}: Pick<OperationRequest<'getNote'>, 'param' | 'state' | 'account'>) {
  const note = notes(state).get(param('id'));
  if (note?.ownerId !== account.id) throw notFound('note');
  return note;
}

function findPresentNote(request: Parameters<typeof findNote>[0]) {
  const note = findNote(request);
  if (note.deleted) throw notFound('note');
  return note;
}

/**
 * Number is needed because the version from a header is a string: '3' matches version 3. A missing
 * version is invalid input, while a different one is a conflict.
 */
function expectVersion(note: StoredNote, expected: unknown) {
  if (expected === undefined || expected === null) throw invalid({ version: 'is missing' });
  if (Number(expected) !== note.version) {
    throw new HttpProblem(409, 'NOTE_VERSION_CONFLICT', 'the note has been changed meanwhile');
  }
}

interface NoteFilter {
  kinds?: readonly string[];
  sourceTypes?: readonly string[];
  query?: string;
  limit?: number;
  cursor?: string;
}

/**
 * Expects the notes sorted newest first, since the cursor is the time of the last note sent.
 */
function pageOf(all: StoredNote[], { kinds = [], sourceTypes = [], query = '', limit, cursor }: NoteFilter) {
  // 0 and NaN become 20, -5 becomes 1, and 500 becomes 100.
  const size = Math.min(Math.max(Number(limit) || PAGE_SIZE, 1), 100);
  const searchText = query.trim().toLowerCase();
  // An empty list of kinds or source types lets all pass, and so does an empty query, because
  // every string includes ''. The cursor is compared by value, so its note may have been deleted
  // meanwhile.
  const found = all.filter(
    (note) =>
      (kinds.length === 0 || kinds.includes(note.kind)) &&
      (sourceTypes.length === 0 || sourceTypes.includes(note.sourceType)) &&
      [note.body, note.annotation, note.title].some((text) => text?.toLowerCase().includes(searchText)) &&
      (!cursor || note.createdAt < Number(cursor)),
  );
  const page = found.slice(0, size);
  const last = page.at(-1);
  // Of 45 matches, the pages hold 20, 20 and 5. Only the first two have a cursor; exactly 20
  // matches have none.
  return { items: page.map(toNote), nextCursor: last && found.length > size ? `${last.createdAt}` : null };
}

export const noteArea = defineArea({
  state: notes,
  handlers: {
    listNotes: ({ query, state, account }) =>
      pageOf(notesOf(state, account), {
        kinds: query.getAll('kinds'),
        sourceTypes: query.getAll('sourceTypes'),
        limit: Number(query.get('limit')),
        cursor: query.get('cursor') ?? undefined,
      }),

    searchNotes({ body, state, account }) {
      // pageOf would answer a blank query with every note.
      if (!body.query?.trim()) throw invalid({ query: 'is missing' });
      return pageOf(notesOf(state, account), body);
    },

    getNote: (request) => toNote(findPresentNote(request)),

    createNote({ body, headers, account, state, now }) {
      if (!headers.get('idempotency-key')) throw invalid({ 'Idempotency-Key': 'is missing' });
      if (body?.capture === 'manual') {
        const { body: text, annotation = null } = body;
        return toNote(
          saveNote(state, account, now, { body: requiredText(text, 'body', MAX_LENGTH), annotation }),
        );
      }
      if (body?.capture !== 'page_selection') throw invalid({ capture: 'is not known' });
      // The title comes from the excerpt that was found, not from the request. The whole request
      // is stored as well, for savedExcerpts.
      const { title } = findExcerpt({ state, account, now }, body);
      return toNote(
        saveNote(state, account, now, {
          kind: 'highlight',
          sourceType: 'page',
          title,
          body: body.selector.exact,
          href: addressOfText(body),
          excerpt: body,
        }),
      );
    },

    updateNote(request) {
      const { annotation, expectedVersion } = request.body;
      const note = findPresentNote(request);
      expectVersion(note, expectedVersion);
      // An annotation left out stays as it is, while an empty one becomes null.
      if (annotation !== undefined)
        note.annotation = optionalText(annotation, 'annotation', MAX_LENGTH) || null;
      note.version += 1;
    },

    deleteNote(request) {
      const note = findPresentNote(request);
      expectVersion(note, request.headers.get('if-match'));
      // Raised before the branch, so both answers carry the new version. A note that returns is
      // never marked and stays in the lists.
      note.version += 1;
      const deletedVersion = note.version;
      if (note.returnsWhenDeleted) {
        return {
          state: 'active',
          reactivationKind: 'shared',
          canUndo: false,
          undoToken: null,
          undoExpiresAt: null,
          deletedVersion,
        };
      }
      const undoToken = randomUUID();
      const undoUntil = request.now + UNDO_MS;
      note.deleted = { undoToken, undoUntil };
      return {
        itemId: note.id,
        state: 'deleted',
        canUndo: true,
        undoToken,
        deletedVersion,
        undoExpiresAt: new Date(undoUntil).toISOString(),
      };
    },

    restoreNote(request) {
      const { undoToken, expectedDeletedVersion } = request.body;
      const note = findNote(request);
      // Uses findNote above, because findPresentNote would refuse a deleted note. A token from an
      // earlier deletion no longer matches.
      if (note.deleted?.undoToken !== undoToken) throw notFound('deletion');
      // The end is exclusive: 59,999 ms after the deletion still works, 60,000 ms does not.
      if (note.deleted.undoUntil <= request.now) throw new HttpProblem(410, 'UNDO_EXPIRED');
      expectVersion(note, expectedDeletedVersion);
      note.version += 1;
      delete note.deleted;
    },

    resolveNoteSource(request) {
      const { availability, href, linkKind } = findPresentNote(request);
      if (availability === 'deleted') throw notFound('source');
      return { status: availability, href, linkKind };
    },
  },
  controls: {
    // Covers all users, and also notes that are only marked as deleted.
    savedExcerpts: (state): { body: string; excerpt: SelectionExcerptRequest }[] =>
      [...notes(state).values()].flatMap(({ body, excerpt }) => (excerpt ? [{ body, excerpt }] : [])),
    /** The user edits a note on another device. */
    annotateNote(state, { id, annotation }: { id: string; annotation: string }) {
      // The raised version makes a later write from a device with the old one fail with a
      // conflict.
      const note = notes(state).get(id);
      if (!note) throw notFound('note');
      note.annotation = annotation;
      note.version += 1;
    },
    /** The user deletes a note on another device. */
    deleteNoteElsewhere(state, id: string) {
      // Removes the entry instead of marking it, so there is nothing left to restore.
      notes(state).delete(id);
    },
  },
});
