import { type PageRef, statsRef } from '@/core/content/pageRef';
import { usePublicQuery } from '@/core/serverQueries';
import { useRetryUntilLoaded } from '@/ui/state/useRetryUntilLoaded';

const STATS_STALE_MS = 60_000;

export function useEngagementStats(ref: PageRef | null) {
  const { data, isLoading } = useRetryUntilLoaded(
    usePublicQuery('getEngagementStats', {
      params: { refs: ref ? statsRef(ref) : '' },
      enabled: ref !== null,
      staleTime: STATS_STALE_MS,
    }),
  );
  return { commentCount: data?.items[0]?.commentCount ?? null, isLoading };
}
