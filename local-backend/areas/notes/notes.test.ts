/*
 * Runs the note operations through callServer against the server of one started phone, and checks
 * the sample excerpts against the text files. The phone is started once, so the tests share its
 * notes and its clock and depend on their order. The paging test needs the untouched samples and
 * therefore comes first; the note it creates is the newest one, which the version test then picks.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { inflateRawSync } from 'node:zlib';
import { callServer } from '@/core/callServer';
import type { Note } from '@/core/contract/records/notes';
import { getOperation } from '@/core/operations/lookup';
import { type Phone, startPhone } from '@/testing/phone';
import { SAMPLE_NOTES } from './sampleNotes';

let phone: Phone;
beforeAll(async () => {
  phone = await startPhone({ user: 'lin' });
});

/**
 * Starts without a cursor and follows nextCursor until it is null. The order stays newest first
 * across the pages.
 */
async function allNotes(): Promise<Note[]> {
  const notes: Note[] = [];
  let cursor: string | undefined;
  do {
    const page = await callServer('listNotes', { params: { cursor } });
    notes.push(...page.items);
    cursor = page.nextCursor ?? undefined;
  } while (cursor);
  return notes;
}

/**
 * Sends the version of the passed object, so an object read before a later change is refused.
 */
const remove = ({ id, contentVersion }: Note) =>
  callServer('deleteNote', { params: { id }, ifMatch: contentVersion });

// The first page holds samples 0 to 19. The new note is newer than the cursor, and the removed
// note is the one the cursor was taken from. The second page must still be samples 20 to 39,
// without a gap or a repeat.
test('the next page of a list is correct after notes were added and deleted', async () => {
  const first = await callServer('listNotes');
  await callServer('createNote', { body: { capture: 'manual', body: '刚写的' } });
  const last = first.items.at(-1) as Note;
  await remove(last);
  const second = await callServer('listNotes', { params: { cursor: first.nextCursor ?? '' } });
  expect([...first.items, ...second.items].map(({ body }) => body)).toEqual(
    SAMPLE_NOTES.slice(0, 40).map(({ body }) => body),
  );
});

test('every sample excerpt occurs in a text', () => {
  const server = join(__dirname, '..', '..');
  // Link brackets are removed, because the excerpts hold the text without them.
  const texts = ['books', 'scriptures', 'transcripts', 'wiki'].flatMap((folder) =>
    readdirSync(join(server, folder), { recursive: true })
      .filter((name) => /\.(md|txt)$/.test(String(name)))
      .map((name) => readFileSync(join(server, folder, String(name)), 'utf8').replace(/\[\[|\]\]/g, '')),
  );
  const excerpts = SAMPLE_NOTES.filter(({ href }) => href?.startsWith('/contents/'));
  // Compares the failing notes with an empty list, so a failure shows which excerpts are wrong.
  // The match is exact, including punctuation, but any of the texts may contain it.
  expect(excerpts.filter(({ body }) => !texts.some((text) => text.includes(body)))).toEqual([]);
});

// For a note at version 1, the first write makes it 2, so the second write and the removal with 1
// both fail. The deletion then makes it 3, the restore 4, and the late deletion 5.
test('a change to an outdated version is rejected, and a deletion can be undone for a minute', async () => {
  const [note] = (await allNotes()) as [Note];
  const params = { id: note.id };
  const write = (annotation: string, expectedVersion: Note['contentVersion']) =>
    callServer('updateNote', { params, body: { annotation, expectedVersion } });
  await write('第一次', note.contentVersion);
  await expect(write('第二次', note.contentVersion)).rejects.toMatchObject({ status: 409 });
  await expect(remove(note)).rejects.toMatchObject({ status: 409 });

  const restore = ({ undoToken, deletedVersion }: Awaited<ReturnType<typeof remove>>) =>
    callServer('restoreNote', {
      params,
      body: { undoToken: undoToken ?? '', expectedDeletedVersion: deletedVersion },
    });
  // Reads the note again, because the object from the list has the outdated version.
  const deletion = await remove(await callServer('getNote', { params }));
  await expect(callServer('getNote', { params })).rejects.toMatchObject({ status: 404 });
  await phone.server.advanceClock(59_000);
  await restore(deletion);
  const restored = await callServer('getNote', { params });
  expect(restored.annotation).toBe('第一次');

  const late = await remove(restored);
  // Exactly the undo period, which already counts as expired.
  await phone.server.advanceClock(60_000);
  await expect(restore(late)).rejects.toMatchObject({ status: 410 });
});

/** The files of a ZIP archive, read from its directory. */
function unzip(archive: Buffer): Map<string, string> {
  const files = new Map<string, string>();
  // The end record of a ZIP file without a comment has 22 bytes and holds the offset of the
  // directory at byte 16, which is 6 bytes before the end.
  let at = archive.readUInt32LE(archive.length - 6);
  // Each directory entry begins with this signature. The end record has a different one, which
  // stops the loop.
  while (archive.readUInt32LE(at) === 0x02014b50) {
    const [packedLength, nameLength] = [archive.readUInt32LE(at + 20), archive.readUInt16LE(at + 28)];
    // The entry points to the local header, which has 30 fixed bytes and the name before the
    // content. An extra field there would shift the content.
    const content = archive.readUInt32LE(at + 42) + 30 + nameLength;
    const name = archive.toString('utf8', at + 46, at + 46 + nameLength);
    // Works for deflated entries only; a stored one would fail to inflate.
    files.set(name, inflateRawSync(archive.subarray(content, content + packedLength)).toString());
    // Assumes entries without extra fields or comments, which would follow the name.
    at += 46 + nameLength;
  }
  return files;
}

test('an export is queued first, then contains every note, and cannot be downloaded after its session has expired', async () => {
  await callServer('createNotesExport', { body: { format: 'notes_export_v1' } });
  const newest = async () => (await callServer('listNotesExports')).jobs[0];
  expect(await newest()).toMatchObject({ status: 'NotesExportQueuedView', canRedeem: false });
  // The job is finished by the clock of the server, so the test does not wait in real time.
  await phone.server.advanceClock(5_000);
  const { exportId = '', artifactVersion = 0, studyItemCount } = (await newest()) ?? {};
  expect(studyItemCount).toBe((await allNotes()).length);

  const { downloadSessionId } = await callServer('redeemNotesExport', {
    params: { exportId },
    body: { artifactVersion },
  });
  const { path } = getOperation('downloadNotesExportContent');
  // Fetches the path directly, because the test needs the method, the headers and the raw bytes.
  const fetchContent = (method: string) =>
    phone.app.pipelineFetch(new URL(path.replace('{sessionId}', downloadSessionId), phone.server.url), {
      method,
    });
  const { headers } = await fetchContent('HEAD');
  const archive = Buffer.from(await (await fetchContent('GET')).arrayBuffer());
  expect(headers.get('content-length')).toBe(String(archive.length));
  const files = unzip(archive);
  expect(JSON.parse(files.get('notes.json') ?? '')).toHaveLength(studyItemCount ?? 0);
  // The text of the last sample, the oldest note, so the export must have reached the end of the
  // list.
  expect(files.get('摘录与笔记.md')).toContain('泡茶没有秘诀，只有次序。');

  await phone.server.endExportDownloads();
  await expect(fetchContent('GET')).rejects.toMatchObject({ status: 410 });
});
