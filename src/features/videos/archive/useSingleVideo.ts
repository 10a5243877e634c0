import { useQuery } from '@tanstack/react-query';
import { queryKeys } from '@/core/cache/queryKeys';
import { youtubeIdOf } from '@/core/content/pageRef';
import { fetchPublicVideos } from './archiveApi';

const LOOKUP_STALE_MS = 300_000;

/**
 * Searches for a video by its archive ID or YouTube ID, and also returns the preferred platform for watching it.
 * `useArchiveItem` is better for most screens: it uses what other screens have loaded, and finds videos that the
 * server's search does not find.
 */
export function useSingleVideo(videoId: string) {
  const query = useQuery({
    queryKey: queryKeys.public('listPublicVideos', { q: videoId }),
    queryFn: () => fetchPublicVideos({ q: videoId, page: 1, pageSize: 20 }),
    staleTime: LOOKUP_STALE_MS,
    enabled: videoId !== '',
  });
  const { data } = query;
  return {
    query,
    item: data?.items.find((item) => youtubeIdOf(item) === videoId || String(item.id) === videoId) ?? null,
    preferredProvider: data?.preferredProvider ?? null,
    stale: data?.stale ?? false,
  };
}
