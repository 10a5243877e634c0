import { act } from 'react-test-renderer';
import { startPhone } from '@/testing/phone';
import { renderHook } from '@/testing/renderHook';
import type { ArchivePlaylist } from './archive';
import { allFeedPlaylist, type FeedOrder } from './archiveOrder';
import { useArchiveCatalog, usePlaylistVideos, usePrefetchPlaylists } from './archiveQueries';

interface Shown {
  playlist: ArchivePlaylist | null;
  order?: FeedOrder;
  startPage?: number;
}

function useFeed({ playlist, ...options }: Shown) {
  return {
    ...useArchiveCatalog(),
    videos: usePlaylistVideos(playlist, true, options),
    prefetch: usePrefetchPlaylists(),
  };
}

async function openFeed() {
  const { app, server } = await startPhone();
  const view = await renderHook(useFeed, { playlist: null });
  const settle = async () => {
    do await act(() => new Promise((resolve) => setTimeout(resolve, 5)));
    while (app.queryClient.isFetching());
    await act(() => new Promise((resolve) => setTimeout(resolve, 5)));
    return view.result.videos;
  };
  await settle();
  return { view, settle, server, countRequests: async () => (await server.requests()).length };
}

test('the feed opens with one request, and goes on page by page as far as this year reaches', async () => {
  const { view, settle, server, countRequests } = await openFeed();
  const all = allFeedPlaylist(view.result.catalog.totalItems, '');
  await view.update({ playlist: all });
  expect(view.result.videos.items).toHaveLength(20);
  expect(await countRequests()).toBe(1);

  const { requestNextPage } = view.result.videos;
  expect([requestNextPage(), requestNextPage()]).toEqual([true, false]);
  expect((await settle()).items).toHaveLength(40);
  expect(await countRequests()).toBe(2);

  await server.fault({ on: 'listPublicVideos', status: 500 });
  view.result.videos.requestNextPage();
  expect((await settle()).items).toHaveLength(40);
  while (view.result.videos.hasNextPage) {
    expect(view.result.videos.requestNextPage()).toBe(true);
    await settle();
  }
  const { items, totalItems } = view.result.videos;
  expect(totalItems).toBe(all.itemCount);
  expect(items.length).toBeLessThan(totalItems - 20);
  const requests = await countRequests();
  await view.update({ playlist: all, order: 'asc' });
  expect(view.result.videos.items).toEqual(items.toReversed());
  expect(await countRequests()).toBe(requests);
});

test('a serial opens at a later page, and one that was warmed without waiting', async () => {
  const { view, settle, countRequests } = await openFeed();
  const serial = view.result.catalog.playlists.find(({ itemCount }) => itemCount === 45) ?? null;
  const single = view.result.catalog.playlists.find(({ id }) => id === 1) as ArchivePlaylist;
  await view.update({ playlist: serial, startPage: 3 });
  expect((await settle()).items.map(({ episodeNumber }) => episodeNumber)).toEqual([5, 4, 3, 2, 1]);
  expect(view.result.videos.hasNextPage).toBe(false);

  view.result.prefetch([single]);
  await settle();
  await view.update({ playlist: single });
  expect(view.result.videos.items).toHaveLength(single.itemCount);
  expect(await countRequests()).toBe(3);
});
