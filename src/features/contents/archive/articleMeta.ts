import { localDay } from '@/core/content/localDay';
import type { ArchiveItem } from '@/core/contract/records/videos';

/** Returns the number of the episode and the publication date. */
export function articleMeta({
  playlist,
  episodeNumber,
  publishedAt,
}: Pick<ArchiveItem, 'playlist' | 'episodeNumber' | 'publishedAt'>): string {
  const episode = playlist.isSerial && episodeNumber > 0 ? `EP${episodeNumber}` : '';
  return [episode, localDay(publishedAt)].filter(Boolean).join(' · ');
}
