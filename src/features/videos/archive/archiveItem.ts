import { type QueryClient, useQuery, useQueryClient } from '@tanstack/react-query';
import { queryKeys } from '@/core/cache/queryKeys';
import { youtubeIdOf } from '@/core/content/pageRef';
import type { ArchiveItem, ArchivePage } from '@/core/contract/records/videos';
import { YOUTUBE_VIDEO_ID } from '@/core/contract/videoId';
import { fetchPublicVideos } from '@/features/videos/archive/archiveApi';

const ITEM_STALE_MS = 60_000;
const LOOKUP_MAX_PAGES = 30;

/**
 * The cache key of a single item. Code that opens an item's article can store the item here first. The article then
 * needs no request.
 */
export const archiveItemKey = (id: number | string) =>
  queryKeys.public('listPublicVideos', { item: String(id) });

/** An item can be opened by its number in the archive or by its YouTube ID. */
const isItemId = (id: string): boolean => /^\d+$/.test(id) || YOUTUBE_VIDEO_ID.test(id);
const findItem = (items: readonly ArchiveItem[], id: string) =>
  items.find((item) => String(item.id) === id) ?? items.find((item) => youtubeIdOf(item) === id);

type CachedVideos = ArchiveItem | ArchivePage | { pages: ArchivePage[] } | null | undefined;

/** Returns the items of a cache entry: a page, several pages, or a single item. */
function cachedItems(value: CachedVideos): ArchiveItem[] {
  if (!value) return [];
  if ('pages' in value) return value.pages.flatMap(({ items }) => items);
  return 'items' in value ? value.items : [value];
}

/** Returns the copy that was loaded last, with the time of its request. */
function newestCopy(queryClient: QueryClient, id: string) {
  const entries = queryClient
    .getQueryCache()
    .findAll({ queryKey: queryKeys.prefix('public', 'listPublicVideos') })
    .sort((a, b) => b.state.dataUpdatedAt - a.state.dataUpdatedAt);
  for (const { state } of entries) {
    const item = findItem(cachedItems(state.data as CachedVideos), id);
    if (item) return { item, updatedAt: state.dataUpdatedAt };
  }
  return null;
}

/**
 * The server has no request for a single item. If its search does not find the item, load the pages from the newest on.
 */
async function resolveArchiveItem(id: string): Promise<ArchiveItem | null> {
  const hit = findItem((await fetchPublicVideos({ q: id })).items, id);
  if (hit) return hit;
  for (let page = 1, last = 1; page <= last; page += 1) {
    const { items, totalPages } = await fetchPublicVideos({ page });
    const found = findItem(items, id);
    if (found) return found;
    last = Math.min(totalPages, LOOKUP_MAX_PAGES);
  }
  return null;
}

/** Returns the item if any screen has loaded it. */
export const findCachedItem = (queryClient: QueryClient, id: string): ArchiveItem | undefined =>
  newestCopy(queryClient, id)?.item;

/** Loads an item by its archive ID or YouTube ID. `data` is null if the archive does not have it. */
export function useArchiveItem(id: string) {
  const queryClient = useQueryClient();
  const isId = isItemId(id);
  return useQuery({
    queryKey: archiveItemKey(id),
    queryFn: () => resolveArchiveItem(id),
    // Show a cached copy at once. Refetch it if it is stale, because its text may have been published since.
    initialData: () => (isId ? findCachedItem(queryClient, id) : null),
    initialDataUpdatedAt: () => newestCopy(queryClient, id)?.updatedAt,
    staleTime: ITEM_STALE_MS,
    enabled: isId,
  });
}
