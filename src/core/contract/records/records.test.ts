/*
 * Checks how responses become records: what is dropped, what gets a default, and what makes the
 * whole call fail. Apart from the table of names, which calls the parser directly, the tests start
 * a phone for a signed-in user, set a prepared response with `server.fault`, and then read it
 * through `callServer`. The response has to be set before the call that it is meant for.
 */
import { callServer } from '@/core/callServer';
import { startPhone } from '@/testing/phone';
import { INVALID, name } from '../parsers';
import type { ResponseData, ServerOperation } from '../serverOperations';

// Outer white space goes, including the ideographic space, and an inner run such as '\r\n '
// becomes one space. Invisible and direction characters are removed, but the joiners inside the
// family emoji stay, or it would fall apart into three people. U+3164 counts as a space. A name
// with nothing visible left is invalid.
test.each([
  [' \n山居随笔\u3000', '山居随笔'],
  ['上\r\n 下', '上 下'],
  ['\u202e林\u200b间\u2066\ufeff', '林间'],
  ['一家 👨‍👩‍👧', '一家 👨‍👩‍👧'],
  ['\u200b \u200d\u200e', INVALID],
  ['\u3164林\u3164间\u3164', '林 间'],
  ['\u3164', INVALID],
  ['\u034f \u17b4\u180b', INVALID],
  ['', INVALID],
])('the name %j', (written, expected) => {
  expect(name(written)).toBe(expected);
});

const video = {
  id: 1,
  title: '晨雾',
  access: 'free',
  watchSources: [],
  playlist: { id: 3, nameZh: '山居随笔', color: '#6a9bcc', isSerial: false },
  publishedAt: '2026-02-01T00:00:00Z',
};

test('records without a required field are dropped, and other missing fields get a default', async () => {
  const { server } = await startPhone({ user: 'lin' });
  const read = async <Id extends ServerOperation>(on: Id, response: unknown) => {
    await server.fault({ on, response });
    return callServer(on, ...([{ params: { refs: '' } }] as never)) as Promise<ResponseData<Id>>;
  };

  const { title: _, ...untitled } = video;
  const { watchSources: __, ...unsourced } = video;
  // Of these six entries, two survive: the complete video, and the one with ID 2, whose missing
  // `watchSources` becomes an empty list. A null title counts like a missing one.
  const items = [video, { ...video, title: null }, untitled, null, 'text', { ...unsourced, id: 2 }];
  const page = await read('listPublicVideos', { page: 1, totalPages: 1, items });
  expect(page.items.map(({ id, watchSources }) => [id, watchSources])).toEqual([
    [1, []],
    [2, []],
  ]);
  expect(page.playlists).toEqual([]);

  // An unreadable count becomes null, not 0, and its item keeps its place in the list.
  const stats = await read('getEngagementStats', { items: [{ commentCount: 'many' }, { commentCount: 3 }] });
  expect(stats.items.map(({ commentCount }) => commentCount)).toEqual([null, 3]);
  const me = await read('getMe', { id: 'lin', displayName: 7, personalization: { reader: null } });
  expect(me).toMatchObject({ displayName: null, personalization: { reader: { font: null } } });
  // A missing status, or an unknown one such as 'queued', reads as 'pending', so the deletion
  // request itself is not lost.
  for (const [status, known] of [
    [undefined, 'pending'],
    ['queued', 'pending'],
    ['processing', 'processing'],
    ['cancelled', 'cancelled'],
  ]) {
    const { accountDeletion } = await read('getMe', {
      id: 'lin',
      accountDeletion: { requestId: 'a', status },
    });
    expect(accountDeletion?.status).toBe(known);
  }
  const settings = { schedule: { mode: 'always' }, replyCooldownSeconds: 60 };
  expect(await read('getManagedDmSettings', settings)).toMatchObject(settings);
  // A track cannot do without its ID. Without an `audioUrl` it stays, with an empty string.
  const { tracks } = await read('getZenMusicPlaylist', { tracks: [{ id: 'a' }, { audioUrl: 'b' }, null] });
  expect(tracks).toEqual([{ id: 'a', audioUrl: '' }]);
});

test.each<[ServerOperation, unknown]>([
  ['getMe', { email: 'lin@quillspire.example' }],
  ['getMe', null],
  ['listPublicVideos', []],
  ['createNativePlaybackGrant', { grantId: 'a', videoId: 'b', playback: null, expiresAt: '2026' }],
  ['getCurrentAccountDeletionRequest', { status: 'pending' }],
])('a response to %s without its required fields is an error, not an empty record', async (on, response) => {
  const { server } = await startPhone({ user: 'lin' });
  await server.fault({ on, response });
  const call = callServer as (on: ServerOperation) => Promise<unknown>;
  // Status 200 shows that the request itself succeeded and that the content was the problem.
  await expect(call(on)).rejects.toMatchObject({ kind: 'unreadable', status: 200 });
});

test.each<[ServerOperation, object]>([
  ['getManagedDmSettings', { mode: 'scheduled', schedule: { mode: 'always' }, replyCooldownSeconds: 0 }],
  ['getMessagingSettings', { initialDmAccess: 'followers' }],
])('a choice that only a later version knows does not hide the settings of %s', async (on, response) => {
  const { server } = await startPhone({ user: 'lin' });
  await server.fault({ on, response });
  expect(await (callServer as (on: ServerOperation) => Promise<unknown>)(on)).toMatchObject(response);
});

test('values that are only sent back stay unchanged, and IDs become strings', async () => {
  const { server } = await startPhone({ user: 'lin' });
  const read = async (on: ServerOperation, response: unknown, params: object = {}) => {
    await server.fault({ on, response });
    return (callServer as (on: ServerOperation, options: object) => Promise<unknown>)(on, { params });
  };
  // The ID 7 becomes '7', while the version 'b4' has to come back exactly as the server wrote it.
  expect(await read('getNote', { id: 7, contentVersion: 'b4' }, { id: 7 })).toMatchObject({
    id: '7',
    contentVersion: 'b4',
  });
  expect(await read('deleteNote', { deletedVersion: '4' }, { id: 7 })).toMatchObject({ deletedVersion: '4' });
  const ledger = { items: [{ id: 1, amount: 3 }], nextCursor: 40 };
  expect(await read('listCreditTransactions', ledger)).toMatchObject({
    items: [{ id: '1' }],
    nextCursor: '40',
  });
  // An empty cursor becomes null, so it cannot be mistaken for the start of a further page.
  expect(await read('listCreditTransactions', { items: [], nextCursor: '' })).toMatchObject({
    nextCursor: null,
  });
});
