import { youtubeIdOf } from '@/core/content/pageRef';
import { YOUTUBE_IMAGE_HOST } from '@/core/contract/origins';
import type { ArchiveItem, ArchiveWatchSource, WatchProvider } from '@/core/contract/records/videos';
import { YOUTUBE_VIDEO_ID } from '@/core/contract/videoId';

/** The item's own default provider first, then the one that the whole archive prefers, then the rest as given. */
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

/** The picture that stands for a video until it plays. */
export const youtubePoster = (videoId: string | null | undefined): string | null =>
  videoId && YOUTUBE_VIDEO_ID.test(videoId)
    ? `https://${YOUTUBE_IMAGE_HOST}/vi/${videoId}/hqdefault.jpg`
    : null;

export const posterOf = (item: ArchiveItem): string | null => youtubePoster(youtubeIdOf(item));

/** Members read the words of their videos in the app, also where no public file holds them. */
export const hasScriptDestination = ({ access, links }: Pick<ArchiveItem, 'access' | 'links'>): boolean =>
  access === 'members' || Boolean(links.script);
