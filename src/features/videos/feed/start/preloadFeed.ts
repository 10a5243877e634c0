import { isFlagEnabled } from '@/core/config/flags';
import type { ArchivePage } from '@/core/contract/records/videos';
import type { Services } from '@/core/services';
import { mergePages } from '../../archive/archiveOrder';
import { catalogOptions } from '../../archive/archiveQueries';
import { prefetchPoster } from '../../player/Poster';
import { posterOf } from '../videoLinks';
import { setStartVideo } from './startVideo';

const firstPosterOf = (page: ArchivePage): string | null => {
  const [first] = mergePages([page]);
  return first ? posterOf(first) : null;
};

/**
 * Loads the poster of the feed's first video while the app is still starting. If the catalogue is still cached from the
 * last start, its first video is used, and the feed refetches the catalogue later.
 */
export async function preloadFeed({
  queryClient,
  flags,
}: Pick<Services, 'queryClient' | 'flags'>): Promise<void> {
  const isOn = isFlagEnabled(flags, 'video_matrix_feed');
  const cached = isOn ? queryClient.getQueryData(catalogOptions.queryKey) : undefined;
  let posterUri = cached ? firstPosterOf(cached) : null;
  setStartVideo(posterUri);
  if (isOn && !cached) {
    posterUri = firstPosterOf(await queryClient.fetchQuery(catalogOptions));
  }
  if (posterUri) await prefetchPoster(posterUri);
}
