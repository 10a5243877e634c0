import { type QueryClient, skipToken, useQuery, useQueryClient } from '@tanstack/react-query';
import type { ArchiveItem, ArchivePlaylist } from '@/core/contract/records/videos';
import { fetchPublicVideos } from './archiveApi';
import { findCachedItem } from './archiveItem';
import { searchPages } from './searchPages';

/** Returns the page that contains the video, or null if the playlist does not have it. */
async function findPage(client: QueryClient, playlist: ArchivePlaylist, id: number): Promise<number | null> {
  const item =
    findCachedItem(client, String(id)) ??
    (await fetchPublicVideos({ q: String(id) })).items.find((found) => found.id === id);
  if (item?.playlist.id !== playlist.id) return null;
  const isWanted = (items: ArchiveItem[]) => items.some((each) => each.id === id);
  const { page, isFound } = await searchPages(client, playlist, Date.parse(item.publishedAt), isWanted);
  return isFound ? page : null;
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
