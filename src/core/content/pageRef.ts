import { isEngagementSurface, type PageRef, splitPageRefKey } from '@/core/contract/pageRef';
import { YOUTUBE_VIDEO_ID } from '@/core/contract/videoId';

// Page references as the app carries them through routes, cache keys and requests. Ids of texts come from the
// server and are passed on as they are; the contract knows their full grammar.

export { isEngagementSurface, type PageRef };

/**
 * Whether it has the form of a page. The function of this name in the contract also knows which ids the
 * server gives.
 */
export function isPageRef(value: unknown): value is PageRef {
  if (typeof value !== 'object' || value === null) return false;
  const { surface, pageId } = value as Partial<Record<keyof PageRef, unknown>>;
  if (!isEngagementSurface(surface) || typeof pageId !== 'string') return false;
  return surface === 'archive' ? YOUTUBE_VIDEO_ID.test(pageId) : pageId !== '';
}

export const encodePageRef = ({ surface, pageId }: PageRef): string => `${surface}:${pageId}`;

/** The form in which statistics are asked for. */
export const statsRef = encodePageRef;

/** Reads a route parameter, of which only the first value counts. */
export function decodePageRef(param: string | readonly string[] | null | undefined): PageRef | null {
  const text = typeof param === 'string' ? param : param?.[0];
  const ref = splitPageRefKey(text ?? '');
  return isPageRef(ref) ? ref : null;
}

/** What tells which YouTube recording an item of the video archive is. */
export interface RecordedVideo {
  youtubeVideoId?: string | null;
  watchSources: readonly { provider: string; videoId: string }[];
}

export const youtubeIdOf = (item: RecordedVideo): string | null =>
  item.youtubeVideoId || (item.watchSources.find(({ provider }) => provider === 'youtube')?.videoId ?? null);

export function archivePageRef(item: RecordedVideo): PageRef | null {
  const ref = { surface: 'archive', pageId: youtubeIdOf(item) };
  return isPageRef(ref) ? ref : null;
}
