import { whenIdentified } from '@/core/bootstrap';
import { isFlagEnabled } from '@/core/config/flags';
import { youtubeIdOf } from '@/core/content/pageRef';
import type { Services } from '@/core/services';
import { mergePages } from '../archive/archiveOrder';
import { catalogOptions } from '../archive/archiveQueries';
import { prefetchPoster } from '../player/Poster';
import { youtubePoster } from './videoLinks';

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
  const [first] = mergePages([page]);
  const poster = first && youtubePoster(youtubeIdOf(first));
  if (poster) await prefetchPoster(poster);
}
