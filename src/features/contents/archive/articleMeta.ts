import type { ArchiveItem } from '@/core/contract/records/videos';

const twoDigits = (number: number) => String(number).padStart(2, '0');

/** The day of an ISO 8601 time where the device is: 2026-01-05. Empty when there is no such time. */
export function formatPublishedAt(text: string): string {
  const time = new Date(text);
  if (Number.isNaN(time.getTime())) return '';
  return [time.getFullYear(), twoDigits(time.getMonth() + 1), twoDigits(time.getDate())].join('-');
}

/** Which part of its series an item is, and when it was published. */
export function articleMeta({
  playlist,
  episodeNumber,
  publishedAt,
}: Pick<ArchiveItem, 'playlist' | 'episodeNumber' | 'publishedAt'>): string {
  const episode = playlist.isSerial && episodeNumber > 0 ? `EP${episodeNumber}` : '';
  return [episode, formatPublishedAt(publishedAt)].filter(Boolean).join(' · ');
}
