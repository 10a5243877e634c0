import { isEngagementSurface, type PageRef, splitPageRefKey } from '@/core/contract/pageRef';
import { YOUTUBE_VIDEO_ID } from '@/core/contract/videoId';

// Page references in routes, cache keys and requests. The app passes on the IDs of texts without checking their format.
// `core/contract/pageRef.ts` has the strict checks.

export { isEngagementSurface, type PageRef };

/** Checks only the form. The function of the same name in `core/contract` also checks the format of the ID. */
export function isPageRef(value: unknown): value is PageRef {
  if (typeof value !== 'object' || value === null) return false;
  const { surface, pageId } = value as Partial<Record<keyof PageRef, unknown>>;
  if (!isEngagementSurface(surface) || typeof pageId !== 'string') return false;
  return surface === 'archive' ? YOUTUBE_VIDEO_ID.test(pageId) : pageId !== '';
}

export const encodePageRef = ({ surface, pageId }: PageRef): string => `${surface}:${pageId}`;

/** The form that requests for statistics use. */
export const statsRef = encodePageRef;

/** Reads a route parameter. When it has several values, only the first is used. */
export function decodePageRef(param: string | readonly string[] | null | undefined): PageRef | null {
  const text = typeof param === 'string' ? param : param?.[0];
  const ref = splitPageRefKey(text ?? '');
  return isPageRef(ref) ? ref : null;
}

/** The fields that contain the YouTube ID of a video in the archive. */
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
