import { useVisitorQuery } from '@/core/serverQueries';
import { useRetryUntilLoaded } from '@/ui/state/useRetryUntilLoaded';

export const useWikiPage = (slug: string) =>
  useVisitorQuery('getWikiPage', { params: { slug }, enabled: slug !== '' });

/** The pages that link to a page, and those to which it links. */
export const useWikiPageGraph = (slug: string, enabled: boolean) =>
  useRetryUntilLoaded(
    useVisitorQuery('getWikiPageGraph', { params: { slug }, enabled: enabled && slug !== '', retry: false }),
  );
