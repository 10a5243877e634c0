import {
  type FeedNavigation,
  finishRestore,
  followIntent,
  keepItem,
  openPlaylist,
  playlistIndexOf,
  showItem,
  startNavigation,
  touch,
} from './feedNavigation';

const PLAYLISTS = [-1, 1, 2, 0].map((id) => ({ id }));
const intent = { playlistId: 2, videoId: 20 };

const summary = (navigation: FeedNavigation, playlists = PLAYLISTS) => ({
  at: playlistIndexOf(navigation, playlists),
  searchesFor: navigation.restoreTarget?.videoId ?? null,
  missed: navigation.isRequestedVideoMissing,
});

test.each([
  ['opens its playlist if the catalogue has it', PLAYLISTS, true, { at: 2, searchesFor: 20, missed: false }],
  ['waits for the catalogue', [], false, { at: 0, searchesFor: 20, missed: false }],
  [
    'waits while a cached catalogue is refetched',
    [{ id: -1 }],
    true,
    { at: 0, searchesFor: 20, missed: false },
  ],
  [
    'fails if the catalogue lacks its playlist',
    [{ id: -1 }],
    false,
    { at: 0, searchesFor: null, missed: true },
  ],
])('an intent %s', (_, playlists, isFetching, expected) => {
  expect(summary(followIntent(startNavigation(intent), playlists, isFetching), playlists)).toEqual(expected);
});

test('only an intent can fail, and only until another playlist is opened', () => {
  const missed = finishRestore(followIntent(startNavigation(intent), PLAYLISTS, false), false);
  expect(summary(missed)).toEqual({ at: 2, searchesFor: null, missed: true });
  const savedPosition = (playlistId: number) => (playlistId === 0 ? null : { playlistId, videoId: 10 });
  const opened = openPlaylist(missed, PLAYLISTS, 5, savedPosition);
  expect(summary(opened)).toEqual({ at: 1, searchesFor: 10, missed: false });
  expect(summary(finishRestore(opened, false))).toEqual({ at: 1, searchesFor: null, missed: false });
  const other = openPlaylist(opened, PLAYLISTS, -1, savedPosition);
  expect(summary(other)).toEqual({ at: 3, searchesFor: null, missed: false });
  expect(summary(openPlaylist(missed, PLAYLISTS, 2, savedPosition))).toMatchObject({
    searchesFor: 10,
    missed: false,
  });
  const atSeven = showItem(opened, 3, 7);
  expect(openPlaylist(atSeven, PLAYLISTS, 1, savedPosition)).toBe(atSeven);

  // The position in the playlist of all videos is not stored. The user returns to it only directly after leaving that
  // playlist.
  const swiped = openPlaylist(showItem(startNavigation(null), 3, 7), PLAYLISTS, 1, () => null);
  expect(summary(openPlaylist(swiped, PLAYLISTS, 0, () => null))).toMatchObject({ at: 0, searchesFor: 7 });
  const movedOn = openPlaylist(swiped, PLAYLISTS, 2, () => null);
  expect(summary(openPlaylist(movedOn, PLAYLISTS, 0, () => null))).toMatchObject({
    at: 0,
    searchesFor: null,
  });

  const waiting = followIntent(startNavigation(intent), [{ id: -1 }], true);
  expect(followIntent(openPlaylist(waiting, PLAYLISTS, 1, savedPosition), PLAYLISTS, true).playlistId).toBe(
    1,
  );
  expect(followIntent(waiting, PLAYLISTS, false).playlistId).toBe(2);
});

test('the same playlist and video stay active when others are added or removed', () => {
  const items = (...ids: number[]) => ids.map((id) => ({ id }));
  const untouched = keepItem(startNavigation(null), items(7, 6));
  expect(keepItem(untouched, items(8, 7, 6))).toMatchObject({ itemIndex: 0, itemId: 8 });
  expect(keepItem(touch(untouched), items(8, 7, 6))).toMatchObject({ itemIndex: 1, itemId: 7 });

  const opened = openPlaylist(startNavigation(null), PLAYLISTS, 3, () => null);
  const atSeven = showItem(opened, 1, 7);
  expect(playlistIndexOf(atSeven, [{ id: -1 }, { id: 1 }, { id: 2 }, { id: 3 }, { id: 0 }])).toBe(4);
  expect(keepItem(atSeven, items(9, 8, 7))).toMatchObject({ itemIndex: 2, itemId: 7 });
  expect(keepItem(atSeven, items(9, 8, 6))).toMatchObject({ itemIndex: 1, itemId: 8 });
  expect(keepItem(atSeven, items(9))).toMatchObject({ itemIndex: 0, itemId: 9 });
  expect(keepItem(atSeven, [])).toBe(atSeven);
});
