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
  looksFor: navigation.restoreTarget?.videoId ?? null,
  missed: navigation.restoreMissed,
});

test.each([
  ['is followed when its playlist is listed', PLAYLISTS, true, { at: 2, looksFor: 20, missed: false }],
  ['waits for the first list', [], false, { at: 0, looksFor: 20, missed: false }],
  ['waits while an older list is renewed', [{ id: -1 }], true, { at: 0, looksFor: 20, missed: false }],
  ['is missed when no list has its playlist', [{ id: -1 }], false, { at: 0, looksFor: null, missed: true }],
])('an intent %s', (_, playlists, isFetching, expected) => {
  expect(summary(followIntent(startNavigation(intent), playlists, isFetching), playlists)).toEqual(expected);
});

test('only an intent can be missed, and only until another playlist is opened', () => {
  const missed = finishRestore(followIntent(startNavigation(intent), PLAYLISTS, false), false);
  expect(summary(missed)).toEqual({ at: 2, looksFor: null, missed: true });
  const remembered = (playlistId: number) => (playlistId === 0 ? null : { playlistId, videoId: 10 });
  const opened = openPlaylist(missed, PLAYLISTS, 5, remembered);
  expect(summary(opened)).toEqual({ at: 1, looksFor: 10, missed: false });
  expect(summary(finishRestore(opened, false))).toEqual({ at: 1, looksFor: null, missed: false });
  const other = openPlaylist(opened, PLAYLISTS, -1, remembered);
  expect(summary(other)).toEqual({ at: 3, looksFor: null, missed: false });
  expect(summary(openPlaylist(missed, PLAYLISTS, 2, remembered))).toMatchObject({
    looksFor: 10,
    missed: false,
  });
  const atSeven = showItem(opened, 3, 7);
  expect(openPlaylist(atSeven, PLAYLISTS, 1, remembered)).toBe(atSeven);

  // No position is stored for the playlist of all videos. Only the navigation itself remembers it.
  const slipped = openPlaylist(showItem(startNavigation(null), 3, 7), PLAYLISTS, 1, () => null);
  expect(summary(openPlaylist(slipped, PLAYLISTS, 0, () => null))).toMatchObject({ at: 0, looksFor: 7 });
  const gone = openPlaylist(slipped, PLAYLISTS, 2, () => null);
  expect(summary(openPlaylist(gone, PLAYLISTS, 0, () => null))).toMatchObject({ at: 0, looksFor: null });

  const waiting = followIntent(startNavigation(intent), [{ id: -1 }], true);
  expect(followIntent(openPlaylist(waiting, PLAYLISTS, 1, remembered), PLAYLISTS, true).playlistId).toBe(1);
  expect(followIntent(waiting, PLAYLISTS, false).playlistId).toBe(2);
});

test('the viewer stays in a playlist and at an item when others come and go', () => {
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
