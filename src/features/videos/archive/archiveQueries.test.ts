import type { QueryClient } from '@tanstack/react-query';
import { act } from 'react-test-renderer';
import { createAppQueryClient } from '@/core/cache/queryClient';
import { createOperationClient, type Invoke } from '@/core/operations';
import { type Control, createControl } from '../../../../local-backend/control';
import { type Backend, startBackend } from '../../../../local-backend/server';
import { renderHook } from '../renderHook';
import type { ArchivePlaylist } from './archive';
import { allFeedPlaylist, type FeedOrder } from './archiveOrder';
import { useArchiveCatalog, usePlaylistVideos, usePrefetchPlaylists } from './archiveQueries';

let mockInvoke: Invoke;
jest.mock('@/core/services', () => ({ services: () => ({ invoke: mockInvoke }) }));

let backend: Backend;
let control: Control;
beforeAll(async () => {
  backend = await startBackend();
  control = createControl(backend.url);
  mockInvoke = createOperationClient({
    config: { apiOrigin: backend.url, profile: 'production' },
    identity: () => ({ appVersion: '1.0.0', installId: 'test' }),
    session: {
      getAccessToken: () => null,
      getUserId: () => null,
      hasRefresh: () => false,
      refreshOnce: async () => false,
    },
  }).invoke;
});
afterAll(() => backend.stop());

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

let queryClient: QueryClient;
afterEach(() => queryClient.clear());

async function openFeed() {
  await control.clearRequests();
  queryClient = createAppQueryClient();
  const view = await renderHook(useFeed, { playlist: null }, queryClient);
  const settle = async () => {
    do await act(() => new Promise((resolve) => setTimeout(resolve, 5)));
    while (queryClient.isFetching());
    await act(() => new Promise((resolve) => setTimeout(resolve, 5)));
    return view.result.videos;
  };
  await settle();
  return { view, settle, countRequests: async () => (await control.requests()).length };
}

test('the feed opens with one request, and goes on page by page as far as this year reaches', async () => {
  const { view, settle, countRequests } = await openFeed();
  const all = allFeedPlaylist(view.result.catalog.totalItems, '');
  await view.update({ playlist: all });
  expect(view.result.videos.items).toHaveLength(20);
  expect(await countRequests()).toBe(1);

  const { requestNextPage } = view.result.videos;
  expect([requestNextPage(), requestNextPage()]).toEqual([true, false]);
  expect((await settle()).items).toHaveLength(40);
  expect(await countRequests()).toBe(2);

  await control.fault({ on: 'listPublicVideos', status: 500 });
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
