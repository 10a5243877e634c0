import type { QueryClient } from '@tanstack/react-query';
import type { ArchiveItem, ArchivePlaylist } from '@/core/contract/records/videos';
import { PAGE_SIZE } from './archiveOrder';
import { PLAYLIST_STALE_MS, playlistPagesOptions } from './archiveQueries';

/**
 * Searches for the page with the videos of this time. Pages are sorted by publication date. The dates on one page show
 * how often videos are published, and so about how many pages away the time is. That frequency may have changed over the
 * years, so every third attempt halves the remaining range instead. Returns the page that `isWanted`, or otherwise the
 * last one that begins after this time.
 */
export async function searchPages(
  client: QueryClient,
  playlist: ArchivePlaylist,
  time: number,
  isWanted: (items: ArchiveItem[]) => boolean,
): Promise<{ page: number; isFound: boolean }> {
  let [from, to] = [1, Number.POSITIVE_INFINITY];
  for (let page = 1, attempt = 1; from <= to; attempt += 1) {
    const options = { ...playlistPagesOptions(playlist, page), staleTime: PLAYLIST_STALE_MS };
    const { pages } = await client.fetchInfiniteQuery(options);
    const items = pages.flatMap((each) => each.items);
    if (isWanted(items)) return { page, isFound: true };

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
  return { page: to, isFound: false };
}
