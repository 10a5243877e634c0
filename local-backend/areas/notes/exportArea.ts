/*
 * Lets users request an export of their notes, follow its progress and download it as a zip
 * archive. A request copies the notes; the status is never stored but follows from the age of the
 * export. Redeeming a ready export packs the archive and opens a short download session, whose id
 * then gives access to the content. Exports and sessions are checked against their owner at each
 * access.
 */
import { randomUUID } from 'node:crypto';
import type { NotesExportJob } from '@/core/contract/records/notes';
import { findSampleUser } from '../../accounts';
import { defineArea, defineState } from '../../area';
import { bytesResponse } from '../../bytes';
import type { OperationRequest } from '../../operation';
import { HttpProblem, invalid, notFound } from '../../problems';
import type { State } from '../../state';
import { zip } from '../../zip';
import { notesOf } from './noteArea';
import type { StoredNote } from './storedNote';

/** Time until an export is ready. */
const QUEUE_MS = 4000;
/** How long an export can be downloaded after it was requested. */
const DOWNLOADABLE_MS = 7 * 24 * 60 * 60 * 1000;
const SESSION_MS = 5 * 60 * 1000;
const PAGE_SIZE = 10;

interface StoredExport {
  id: string;
  ownerId: string;
  createdAt: number;
  /** Copies of the notes at the time of the request. */
  notes: StoredNote[];
  hasFailed?: boolean;
}

/**
 * Starts with eleven exports for lin, one more than a page holds, so that the list has a second
 * page. The one from two days ago can be downloaded, the next has failed, and the others are past
 * their seven days.
 */
const exports = defineState((state) => {
  const lin = findSampleUser(state.accounts, 'lin');
  const daysAgo = (days: number) => state.now() - days * 24 * 60 * 60 * 1000;
  const job = (days: number) => ({ id: randomUUID(), ownerId: lin.id, createdAt: daysAgo(days), notes: [] });
  const months = [31, 62, 92, 123, 153, 184, 214, 245, 275];
  const jobs: StoredExport[] = [
    { ...job(2), notes: notesOf(state, lin).slice(2) },
    { ...job(3), hasFailed: true },
    ...months.map(job),
  ];
  return {
    /** Newest first. */
    jobs,
    sessions: new Map<string, { ownerId: string; content: Blob; until: number }>(),
  };
});

/**
 * Works out the status from the age: just under 4 seconds is queued, from 4 seconds on ready, and
 * from exactly seven days on terminal. A failure outweighs the age. The number of notes is given
 * only while the export is ready.
 */
function toJob({ id, createdAt, notes, hasFailed }: StoredExport, now: number): NotesExportJob {
  const age = now - createdAt;
  const isReady = !hasFailed && age >= QUEUE_MS && age < DOWNLOADABLE_MS;
  const state = hasFailed ? 'Failed' : isReady ? 'Ready' : age < QUEUE_MS ? 'Queued' : 'Terminal';
  return {
    exportId: id,
    status: `NotesExport${state}View`,
    studyItemCount: isReady ? notes.length : 0,
    createdAt: new Date(createdAt).toISOString(),
    canRedeem: isReady,
    artifactVersion: 1,
  };
}

/**
 * Writes the notes twice, as Markdown for reading and as JSON with ids and full times. `now` is
 * only the date given to the files in the archive.
 */
function pack(notes: StoredNote[], now: number): Blob {
  // Empty parts are dropped before joining, so a note without an annotation leaves no stray blank
  // lines.
  const readable = notes.map(({ title, body, annotation, createdAt }) =>
    [`## ${title}`, new Date(createdAt).toISOString().slice(0, 10), body, annotation && `> ${annotation}`]
      .filter(Boolean)
      .join('\n\n'),
  );
  const records = notes.map(({ id, kind, title, body, annotation, createdAt }) => ({
    id,
    kind,
    source: title,
    body,
    annotation,
    createdAt: new Date(createdAt).toISOString(),
  }));
  const archive = zip([
    { name: '摘录与笔记.md', content: `# 摘录与笔记\n\n${readable.join('\n\n')}\n`, changedAt: now },
    { name: 'notes.json', content: JSON.stringify(records, null, 2), changedAt: now },
  ]);
  return new Blob([new Uint8Array(archive)], { type: 'application/zip' });
}

function findExport(state: State, ownerId: string, id: string): StoredExport {
  // Somebody else's export is answered just like one that doesn't exist.
  const job = exports(state).jobs.find((each) => each.id === id && each.ownerId === ownerId);
  if (!job) throw notFound('export');
  return job;
}

/**
 * Serves both the HEAD and the GET operation; what is left of the request goes on to
 * bytesResponse.
 */
function sendContent({
  param,
  account,
  state,
  now,
  ...request
}: OperationRequest<'headNotesExportContent'>): Response {
  const session = exports(state).sessions.get(param('sessionId'));
  if (session?.ownerId !== account.id) throw notFound('session');
  // A session is over at exactly `until`. Setting that to 0 therefore ends it at once.
  if (session.until <= now) throw new HttpProblem(410, 'DOWNLOAD_SESSION_EXPIRED');
  return bytesResponse(request, session.content);
}

export const noteExportArea = defineArea({
  state: exports,
  handlers: {
    listNotesExports({ query, account, state, now }) {
      const own = exports(state).jobs.filter(({ ownerId }) => ownerId === account.id);
      const cursor = query.get('cursor');
      // The cursor is the id of the last export on the page before. With eleven exports it names
      // the tenth, at index 9, so the next page starts at 10. An id that isn't found gives -1 + 1,
      // which is the first page again.
      const start = cursor ? own.findIndex(({ id }) => id === cursor) + 1 : 0;
      const page = own.slice(start, start + PAGE_SIZE);
      return {
        jobs: page.map((job) => toJob(job, now)),
        nextCursor: start + PAGE_SIZE < own.length ? (page.at(-1)?.id ?? null) : null,
      };
    },

    getNotesExport: ({ param, account, state, now }) =>
      toJob(findExport(state, account.id, param('exportId')), now),

    createNotesExport({ body, account, state, now }) {
      if (body.format !== 'notes_export_v1') throw invalid({ format: 'is not known' });
      // Shallow copies, so that a later change to a note's own fields doesn't reach the export.
      const notes = notesOf(state, account).map((note) => ({ ...note }));
      // Added at the front to keep the list newest first, as the paging expects.
      exports(state).jobs.unshift({ id: randomUUID(), ownerId: account.id, createdAt: now, notes });
    },

    redeemNotesExport({ param, body, account, state, now }) {
      const job = findExport(state, account.id, param('exportId'));
      // Readiness is worked out again at this moment, so an export that has expired since it was
      // listed is refused.
      const { canRedeem, artifactVersion } = toJob(job, now);
      if (!canRedeem) throw new HttpProblem(409, 'EXPORT_NOT_READY');
      if (body.artifactVersion !== artifactVersion) throw new HttpProblem(409, 'ARTIFACT_VERSION_CONFLICT');
      const downloadSessionId = randomUUID();
      // The archive is packed here and kept with the session, so a download under way for these
      // five minutes no longer depends on the age of the export. Redeeming again opens another
      // session.
      const session = {
        ownerId: account.id,
        content: pack(job.notes, job.createdAt),
        until: now + SESSION_MS,
      };
      exports(state).sessions.set(downloadSessionId, session);
      return { status: 'NotesExportActiveDownloadSessionView', downloadSessionId, exportId: job.id };
    },

    headNotesExportContent: sendContent,
    downloadNotesExportContent: sendContent,
  },
  controls: {
    /** Rejects the downloads that were allowed so far. */
    endExportDownloads(state) {
      // The sessions stay in the map, so their owner is told that they expired and not that they
      // are unknown.
      for (const session of exports(state).sessions.values()) session.until = 0;
    },
  },
});
