import type { ArchivePlaylist } from '@/core/contract/records/videos';
import { startPhone } from '@/testing/phone';
import { renderHook } from '@/testing/renderHook';
import { allFeedPlaylist, type FeedOrder } from './archiveOrder';
import { useArchiveCatalog, usePlaylistVideos, usePrefetchPlaylists } from './archiveQueries';

interface FeedOptions {
  playlist: ArchivePlaylist | null;
  order?: FeedOrder;
  startPage?: number;
}

function useFeed({ playlist, ...options }: FeedOptions) {
  return {
    ...useArchiveCatalog(),
    videos: usePlaylistVideos(playlist, true, options),
    prefetch: usePrefetchPlaylists(),
  };
}

async function openFeed() {
  const { server } = await startPhone();
  const view = await renderHook(useFeed, { playlist: null });
  const settle = async () => (await view.settled()).videos;
  await settle();
  return { view, settle, server, countRequests: async () => (await server.requests()).length };
}

test('the feed opens with one request, and loads page by page to the start of this year', async () => {
  const { view, settle, server, countRequests } = await openFeed();
  const all = allFeedPlaylist(view.result.catalog.totalItems, '');
  await view.update({ playlist: all });
  expect(view.result.videos.items).toHaveLength(20);
  expect(await countRequests()).toBe(1);

  const loadOlder = () => view.result.videos.older.load();
  loadOlder();
  loadOlder();
  expect((await settle()).items).toHaveLength(40);
  expect(await countRequests()).toBe(2);

  await server.fault({ on: 'listPublicVideos', status: 500 });
  loadOlder();
  expect(await settle()).toMatchObject({ isStuck: true, items: { length: 40 } });
  while (view.result.videos.older.hasMore) {
    loadOlder();
    await settle();
  }
  const { items, totalItems } = view.result.videos;
  expect(totalItems).toBe(all.itemCount);
  expect(items.length).toBeLessThan(totalItems - 20);
  const requests = await countRequests();
  await view.update({ playlist: all, order: 'asc' });
  expect(view.result.videos.items).toEqual([...items].reverse());
  expect(await countRequests()).toBe(requests);
});

test('a playlist that opens at a later page loads in both directions, and a preloaded one needs no request', async () => {
  const { view, settle, countRequests } = await openFeed();
  const serial = view.result.catalog.playlists.find(({ itemCount }) => itemCount === 45) ?? null;
  const single = view.result.catalog.playlists.find(({ id }) => id === 1) as ArchivePlaylist;
  const episodes = () => view.result.videos.items.map(({ episodeNumber }) => episodeNumber);
  await view.update({ playlist: serial, startPage: 3 });
  expect(await settle()).toMatchObject({ older: { hasMore: false }, newerCount: 40 });
  expect(episodes()).toEqual([5, 4, 3, 2, 1]);
  for (const newerCount of [20, 0]) {
    view.result.videos.newer.load();
    expect(await settle()).toMatchObject({ newerCount });
  }
  expect(episodes()).toEqual(Array.from({ length: 45 }, (_, index) => 45 - index));
  expect(view.result.videos.newer.hasMore).toBe(false);

  view.result.prefetch([single]);
  await settle();
  await view.update({ playlist: single });
  expect(view.result.videos.items).toHaveLength(single.itemCount);
  expect(await countRequests()).toBe(5);
});
