import { type QueryClient, useQuery, useQueryClient } from '@tanstack/react-query';
import { queryKeys } from '@/core/cache/queryKeys';
import type { ArchiveItem, ArchivePage } from '@/features/videos/archive/archive';
import { fetchPublicVideos } from '@/features/videos/archive/archiveApi';

const ITEM_STALE_MS = 60_000;
const ARTICLE_LOOKUP_MAX_PAGES = 30;

/** Who opens an item's article with the item at hand puts it here, and the article opens without a request. */
export const archiveItemKey = (id: number) => queryKeys.public('listPublicVideos', { item: id });

type CachedVideos = ArchiveItem | ArchivePage | { pages: ArchivePage[] } | null | undefined;

/** The items in one entry of the cache: a page of the archive, several of them, or a single item. */
function cachedItems(value: CachedVideos): ArchiveItem[] {
  if (!value) return [];
  if ('pages' in value) return value.pages.flatMap(({ items }) => items);
  return 'items' in value ? value.items : [value];
}

function findArchiveItemInCache(queryClient: QueryClient, id: number): ArchiveItem | undefined {
  const entries = queryClient.getQueriesData<CachedVideos>({
    queryKey: queryKeys.prefix('public', 'listPublicVideos'),
  });
  return entries.flatMap(([, value]) => cachedItems(value)).find((item) => item.id === id);
}

/** The server does not look up single items: what no screen has loaded is searched for, newest first. */
async function resolveArchiveItem(queryClient: QueryClient, id: number): Promise<ArchiveItem | null> {
  const cached = findArchiveItemInCache(queryClient, id);
  if (cached) return cached;
  for (let page = 1, last = 1; page <= last; page += 1) {
    const { items, totalPages } = await fetchPublicVideos({ page });
    const found = items.find((item) => item.id === id);
    if (found) return found;
    last = Math.min(totalPages, ARTICLE_LOOKUP_MAX_PAGES);
  }
  return null;
}

export function useArchiveItem(id: number) {
  const queryClient = useQueryClient();
  return useQuery({
    queryKey: archiveItemKey(id),
    queryFn: () => resolveArchiveItem(queryClient, id),
    staleTime: ITEM_STALE_MS,
    enabled: Number.isFinite(id),
  });
}
