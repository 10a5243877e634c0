import { useVisitorQuery } from '@/core/serverQueries';
import { useRetryUntilLoaded } from '@/ui/state/useRetryUntilLoaded';

export const useWikiPage = (slug: string) =>
  useVisitorQuery('getWikiPage', { params: { slug }, enabled: slug !== '' });

/** What names a page, and what it names. */
export const useWikiPageGraph = (slug: string, enabled: boolean) =>
  useRetryUntilLoaded(
    useVisitorQuery('getWikiPageGraph', { params: { slug }, enabled: enabled && slug !== '', retry: false }),
  );
