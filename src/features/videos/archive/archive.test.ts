import { callServer } from '@/core/callServer';
import { encodePageRef } from '@/core/content/pageRef';
import type { ArchiveItem, ArchivePage, ArchivePlaylist } from '@/core/contract/records/videos';
import { type Phone, startPhone } from '@/testing/phone';
import {
  createPlaybackGrant,
  fetchPremiumCaptions,
  isGrantUsable,
  shouldRenewGrant,
} from '../player/members/playbackGrant';
import { fetchPublicVideos } from './archiveApi';
import {
  archivePageForEpisode,
  mergePages,
  nextArchivePage,
  orderItems,
  orderPlaylists,
  PAGE_SIZE,
  pageReachesContentEpoch,
  shownPlaylists,
  wrapIndex,
} from './archiveOrder';

let phone: Phone;
beforeAll(async () => {
  phone = await startPhone({ user: 'lin' });
});

async function loadAll(playlistId?: number): Promise<ArchivePage[]> {
  const pages: ArchivePage[] = [];
  for (let next: number | undefined = 1; next; ) {
    const page = await fetchPublicVideos({ page: next, playlistId });
    pages.push(page);
    next = pageReachesContentEpoch(page) ? undefined : nextArchivePage(page.page, page.totalPages);
  }
  return pages;
}

test('the archive is loaded from the newest video to the first one of an earlier year', async () => {
  const pages = await loadAll();
  expect(pages.length).toBeLessThan(pages[0]?.totalPages ?? 0);
  const items = mergePages([...pages, ...pages.slice(0, 1)]);
  expect(items.length).toBeGreaterThan(60);
  expect(new Set(items).size).toBe(items.length);
  expect(items.at(-1)?.publishedAt).toMatch(/^2026-01/);
  expect(mergePages(pages, 'asc')).toEqual([...items].reverse());
});

test('the page of an episode follows from its number', async () => {
  const pages = await loadAll(6);
  expect(pages[0]?.totalItems).toBe(45);
  for (const { page, items } of pages) {
    for (const { episodeNumber } of items)
      expect(archivePageForEpisode(45, episodeNumber, PAGE_SIZE)).toBe(page);
  }
  expect([0, 46].map((episode) => archivePageForEpisode(45, episode, PAGE_SIZE))).toEqual([3, 3]);
  expect(archivePageForEpisode(0, 1, PAGE_SIZE)).toBe(1);
});

test.each([
  ['311', 'n1ghtRain-M'],
  ['q7Rivr-Dusk', 'q7Rivr-Dusk'],
  ['倒茶', 'Tea4Two_x9k'],
])('searching for %s finds one video', async (q, id) => {
  const { items } = await fetchPublicVideos({ q });
  expect(items.map(({ youtubeVideoId }) => youtubeVideoId)).toEqual([id]);
});

test('the captions of a free video are public, in the languages that it has', async () => {
  const fetchPublicCaptions = (videoId: string, language: string) =>
    callServer('getPublicVideoCaptions', { params: { videoId, language } });
  expect(await fetchPublicCaptions('yuyan-00045', 'zh-Hans')).toMatch(/^WEBVTT/);
  await expect(fetchPublicCaptions('yuyan-00045', 'en')).rejects.toMatchObject({ status: 404 });
  await expect(fetchPublicCaptions('huxi-000012', 'en')).rejects.toMatchObject({ status: 404 });
});

test('a members-only video plays until its grant expires', async () => {
  const on = { flagEnabled: true };
  await expect(createPlaybackGrant('huxi-000012', { flagEnabled: false })).rejects.toThrow('(flag-off)');
  await expect(createPlaybackGrant('huxi-000001', on)).rejects.toMatchObject({ status: 404 });
  await expect(fetchPremiumCaptions('huxi-000012', 'en', on)).rejects.toMatchObject({ status: 403 });

  const grant = await createPlaybackGrant('huxi-000012', on);
  const now = Date.now();
  const minutes = [0, 7, 9, 11].map((minute) => now + minute * 60_000);
  expect(minutes.map((minute) => isGrantUsable(grant, minute))).toEqual([true, true, true, false]);
  expect(minutes.map((minute) => shouldRenewGrant(grant, minute))).toEqual([false, false, true, false]);
  const watch = async () =>
    (await phone.fetch(grant.playback.url, { headers: { range: 'bytes=0-9' } })).status;
  expect(await watch()).toBe(206);
  expect(await fetchPremiumCaptions('huxi-000012', 'en', on)).toMatch(/^WEBVTT/);

  await phone.server.advanceClock(600_000);
  expect(await watch()).toBe(403);
});

test('views and likes are counted', async () => {
  const pageRef = { surface: 'archive', pageId: 'q7Rivr-Dusk' } as const;
  const like = { pageRef, kind: 'like' } as const;
  const events = [like, like, { pageRef, kind: 'view' as const }];
  await callServer('recordContentEngagementEvents', { body: { events } });
  const { items } = await callServer('getEngagementStats', { params: { refs: encodePageRef(pageRef) } });
  expect(items).toEqual([expect.objectContaining({ viewCount: 1, likeCount: 1 })]);
});

test('playlists are sorted by ID, videos without a series come last, and hidden playlists are left out', () => {
  const playlists = [3, 0, 1, 9, 2, 12].map(
    (id) => ({ id, itemCount: 1, nameZh: id === 12 ? '灯下 短札' : `第${id}` }) as ArchivePlaylist,
  );
  const order = (given: ArchivePlaylist[]) => orderPlaylists(given).map(({ id }) => id);
  expect(order(playlists)).toEqual([1, 2, 3, 0]);
  expect(shownPlaylists(playlists).map(({ id }) => id)).toEqual([3, 1, 2, 0]);
  expect(order(playlists.map((playlist) => ({ ...playlist, itemCount: 0 })))).toEqual([1, 2, 3]);
});

test('videos with the same date, or an invalid one, are sorted by ID', () => {
  const item = (id: number, publishedAt: string) => ({ id, publishedAt }) as ArchiveItem;
  const items = [item(1, '2026-02-01'), item(3, '2026-02-01'), item(2, 'soon'), item(4, '2026-01-01')];
  expect(orderItems(items.slice(0, 2)).map(({ id }) => id)).toEqual([3, 1]);
  expect(orderItems(items.slice(1, 3)).map(({ id }) => id)).toEqual([3, 2]);
  expect([-1, 5, 7].map((index) => wrapIndex(index, 5))).toEqual([4, 0, 2]);
  expect(wrapIndex(3, 0)).toBe(0);
});
