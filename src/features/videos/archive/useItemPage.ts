import { type QueryClient, skipToken, useQuery, useQueryClient } from '@tanstack/react-query';
import type { ArchivePlaylist } from '@/core/contract/records/videos';
import { fetchPublicVideos } from './archiveApi';
import { knownItem } from './archiveItem';
import { PAGE_SIZE } from './archiveOrder';
import { PLAYLIST_STALE_MS, playlistPagesOptions } from './archiveQueries';

/**
 * Null when the server does not have the item there. Pages go by the time of publication, and a series has
 * its rhythm: a page that was read tells about how far away the item is. A rhythm changes, too: every third
 * try halves what is left.
 */
async function findPage(client: QueryClient, playlist: ArchivePlaylist, id: number): Promise<number | null> {
  const item =
    knownItem(client, String(id)) ??
    (await fetchPublicVideos({ q: String(id) })).items.find((found) => found.id === id);
  if (item?.playlist.id !== playlist.id) return null;
  const time = Date.parse(item.publishedAt);

  let [from, to] = [1, Number.POSITIVE_INFINITY];
  for (let page = 1, tries = 1; from <= to; tries += 1) {
    const options = { ...playlistPagesOptions(playlist, page), staleTime: PLAYLIST_STALE_MS };
    const { pages } = await client.fetchInfiniteQuery(options);
    const items = pages.flatMap((each) => each.items);
    if (items.some((each) => each.id === id)) return page;

    const [newest = 0, oldest = 0] = [items[0], items.at(-1)].map((each) =>
      Date.parse(each?.publishedAt ?? ''),
    );
    if (time > newest && tries === 1) {
      // Published after the list was read.
      await client.refetchQueries({ queryKey: options.queryKey, exact: true });
      continue;
    }
    if (time < newest) from = page + 1;
    else to = page - 1;
    to = Math.min(to, pages[0]?.totalPages ?? 0);
    const itemsAway = ((items.length - 1) * (newest - time)) / (newest - oldest);
    const guess = page + Math.floor(itemsAway / PAGE_SIZE || 0);
    page = tries % 3 ? Math.min(to, Math.max(from, guess)) : Math.floor((from + to) / 2);
  }
  return null;
}

/** On which page of the playlist an item stands. That page is loaded by then. */
export function useItemPage(playlist: ArchivePlaylist | null, id: number | null) {
  const client = useQueryClient();
  return useQuery({
    queryKey: ['pageOfVideo', playlist?.id, id],
    queryFn: playlist && id !== null ? () => findPage(client, playlist, id) : skipToken,
    gcTime: 0,
  });
}
