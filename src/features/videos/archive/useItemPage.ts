import { type QueryClient, skipToken, useQuery, useQueryClient } from '@tanstack/react-query';
import type { ArchivePlaylist } from '@/core/contract/records/videos';
import { fetchPublicVideos } from './archiveApi';
import { findCachedItem } from './archiveItem';
import { PAGE_SIZE } from './archiveOrder';
import { PLAYLIST_STALE_MS, playlistPagesOptions } from './archiveQueries';

/**
 * Returns the page that contains the video, or null if the playlist does not have it. Pages are sorted by publication
 * date. The dates on one page show how often videos are published, and so about how many pages away this video is. That
 * frequency may have changed over the years, so every third attempt halves the remaining range instead.
 */
async function findPage(client: QueryClient, playlist: ArchivePlaylist, id: number): Promise<number | null> {
  const item =
    findCachedItem(client, String(id)) ??
    (await fetchPublicVideos({ q: String(id) })).items.find((found) => found.id === id);
  if (item?.playlist.id !== playlist.id) return null;
  const time = Date.parse(item.publishedAt);

  let [from, to] = [1, Number.POSITIVE_INFINITY];
  for (let page = 1, attempt = 1; from <= to; attempt += 1) {
    const options = { ...playlistPagesOptions(playlist, page), staleTime: PLAYLIST_STALE_MS };
    const { pages } = await client.fetchInfiniteQuery(options);
    const items = pages.flatMap((each) => each.items);
    if (items.some((each) => each.id === id)) return page;

    const [newest = 0, oldest = 0] = [items[0], items.at(-1)].map((each) =>
      Date.parse(each?.publishedAt ?? ''),
    );
    if (time > newest && attempt === 1) {
      // The video is newer than the cached first page.
      await client.refetchQueries({ queryKey: options.queryKey, exact: true });
      continue;
    }
    if (time < newest) from = page + 1;
    else to = page - 1;
    to = Math.min(to, pages[0]?.totalPages ?? 0);
    const itemsAway = ((items.length - 1) * (newest - time)) / (newest - oldest);
    const guess = page + Math.floor(itemsAway / PAGE_SIZE || 0);
    page = attempt % 3 ? Math.min(to, Math.max(from, guess)) : Math.floor((from + to) / 2);
  }
  return null;
}

/** Finds the page of the playlist that contains the video. That page is in the cache afterwards. */
export function useItemPage(playlist: ArchivePlaylist | null, id: number | null) {
  const client = useQueryClient();
  return useQuery({
    queryKey: ['pageOfVideo', playlist?.id, id],
    queryFn: playlist && id !== null ? () => findPage(client, playlist, id) : skipToken,
    gcTime: 0,
  });
}
