import type { InfiniteData } from '@tanstack/react-query';
import type { ResearchJob } from '@/core/contract/records/research';
import { serverClock } from '@/core/operations';
import { useUserPages } from '@/core/serverQueries';
import { refetchDelay } from './refetchDelay';

/**
 * The user's jobs. They are refetched whenever the list is opened again, because a job may have continued meanwhile.
 */
export const useResearchJobs = ({ enabled }: { enabled: boolean }) =>
  useUserPages('listResearchJobs', {
    enabled,
    staleTime: 0,
    refetchInterval({ state }) {
      const jobs = state.data as InfiniteData<{ items: ResearchJob[] }> | undefined;
      return refetchDelay(jobs?.pages.flatMap(({ items }) => items) ?? [], serverClock.now());
    },
  });
