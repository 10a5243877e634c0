import { skipToken, useQuery } from '@tanstack/react-query';
import { queryKeys } from '@/core/cache/queryKeys';
import { encodePageRef, type PageRef } from '@/core/content/pageRef';
import { fetchEngagementStats } from '@/features/videos/archive/archiveApi';

const STATS_STALE_MS = 60_000;

/** How much is said about a page. */
export function useEngagementStats(ref: PageRef | null) {
  const { data, isLoading } = useQuery({
    queryKey: queryKeys.public('getEngagementStats', { refs: ref ? encodePageRef(ref) : '' }),
    queryFn: ref ? () => fetchEngagementStats([ref]) : skipToken,
    staleTime: STATS_STALE_MS,
  });
  return { commentCount: data?.items[0]?.commentCount ?? null, isLoading };
}
