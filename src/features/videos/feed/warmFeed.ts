import { whenIdentified } from '@/core/bootstrap';
import { isFlagEnabled } from '@/core/config/flags';
import type { ArchivePage } from '@/core/contract/records/videos';
import type { Services } from '@/core/services';
import { mergePages } from '../archive/archiveOrder';
import { catalogOptions } from '../archive/archiveQueries';
import { prefetchPoster } from '../player/Poster';
import { posterOf } from './videoLinks';

const firstPosterOf = (page: ArchivePage): string | null => {
  const [first] = mergePages([page]);
  return first ? posterOf(first) : null;
};

/** The picture that the feed opens with, if the last run has left it. */
export function keptPoster({ queryClient, flags }: Pick<Services, 'queryClient' | 'flags'>): string | null {
  if (!isFlagEnabled(flags, 'video_matrix_feed')) return null;
  const page = queryClient.getQueryData(catalogOptions.queryKey);
  return page ? firstPosterOf(page) : null;
}

/** Has the feed's first picture on its way while the app is still starting. */
export async function warmFeed({
  queryClient,
  session,
  flags,
}: Pick<Services, 'queryClient' | 'session' | 'flags'>): Promise<void> {
  if (!isFlagEnabled(flags, 'video_matrix_feed')) return;
  // What the last run has left is enough for that, and the feed renews it.
  let page = queryClient.getQueryData(catalogOptions.queryKey);
  if (!page) {
    await whenIdentified(session);
    page = await queryClient.fetchQuery(catalogOptions);
  }
  const posterUri = firstPosterOf(page);
  if (posterUri) await prefetchPoster(posterUri);
}
