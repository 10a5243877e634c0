import { youtubeIdOf } from '@/core/content/pageRef';
import { YOUTUBE_IMAGE_HOST } from '@/core/contract/origins';
import type { ArchiveItem, ArchiveWatchSource, WatchProvider } from '@/core/contract/records/videos';
import { YOUTUBE_VIDEO_ID } from '@/core/contract/videoId';

/**
 * Sorts the sources: first the video's own default platform, then the preferred one of the archive, then the others.
 */
export function orderWatchSources(
  { watchSources, defaultProvider }: Pick<ArchiveItem, 'watchSources' | 'defaultProvider'>,
  preferred: WatchProvider | null,
): ArchiveWatchSource[] {
  const rank = ({ provider }: ArchiveWatchSource) => {
    if (provider === defaultProvider) return 0;
    return provider === preferred ? 1 : 2;
  };
  return [...watchSources].sort((a, b) => rank(a) - rank(b));
}

/** The still image that is shown until the video plays. */
export const youtubePoster = (videoId: string | null | undefined): string | null =>
  videoId && YOUTUBE_VIDEO_ID.test(videoId)
    ? `https://${YOUTUBE_IMAGE_HOST}/vi/${videoId}/hqdefault.jpg`
    : null;

export const posterOf = (item: ArchiveItem): string | null => youtubePoster(youtubeIdOf(item));

/** The scripts of members-only videos can be read in the app, even without a public file. */
export const hasScriptDestination = ({ access, links }: Pick<ArchiveItem, 'access' | 'links'>): boolean =>
  access === 'members' || Boolean(links.script);
