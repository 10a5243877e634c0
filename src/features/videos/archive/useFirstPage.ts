import { skipToken, useQuery, useQueryClient } from '@tanstack/react-query';
import { MOBILE_CONTENT_EPOCH_MS } from '@/core/config/contentEpoch';
import type { ArchiveItem, ArchivePlaylist } from '@/core/contract/records/videos';
import { type FeedOrder, mergePages, pageReachesContentEpoch } from './archiveOrder';
import { PLAYLIST_STALE_MS, playlistPagesOptions } from './archiveQueries';
import { searchPages } from './searchPages';

/** The page with the oldest videos that are new enough to be shown. */
const isOldestPage = (items: ArchiveItem[]) =>
  pageReachesContentEpoch({ items }) && !pageReachesContentEpoch({ items: items.slice(0, 1) });

/**
 * Finds the page with which a playlist begins in this order, and returns it with its videos. It is in the cache
 * afterwards.
 */
export function useFirstPage(playlist: ArchivePlaylist | null, order: FeedOrder) {
  const client = useQueryClient();
  async function findFirstPage(list: ArchivePlaylist) {
    const { page } =
      order === 'desc' ? { page: 1 } : await searchPages(client, list, MOBILE_CONTENT_EPOCH_MS, isOldestPage);
    const options = { ...playlistPagesOptions(list, page), staleTime: PLAYLIST_STALE_MS };
    const { pages } = await client.fetchInfiniteQuery(options);
    return { page, items: mergePages(pages, order) };
  }
  return useQuery({
    queryKey: ['firstPage', playlist?.id, order],
    queryFn: playlist ? () => findFirstPage(playlist) : skipToken,
    gcTime: 0,
  });
}

export type FirstPage = NonNullable<ReturnType<typeof useFirstPage>['data']>;
