import { YOUTUBE_VIDEO_ID } from './videoId';

const ENGAGEMENT_SURFACES = ['archive', 'wiki', 'scripture', 'ebook'] as const;
export type EngagementSurface = (typeof ENGAGEMENT_SURFACES)[number];

/** A content page on which users can comment, ask questions and save excerpts. */
export interface PageRef {
  surface: EngagementSurface;
  pageId: string;
}

const EBOOK_PAGE_ID = /^[a-z0-9]+(?:-[a-z0-9]+)*$/;
const TEXT_PAGE_ID = /^[\p{L}\p{N}](?:[\p{L}\p{N}\p{M}._-]{0,126}[\p{L}\p{N}])?$/u;

export const isEngagementSurface = (value: unknown): value is EngagementSurface =>
  ENGAGEMENT_SURFACES.some((surface) => surface === value);

/** Whether the page ID has the format of the IDs that the server creates. */
export function isPageRef(value: unknown): value is PageRef {
  if (typeof value !== 'object' || value === null) return false;
  const { surface, pageId } = value as Partial<Record<keyof PageRef, unknown>>;
  if (typeof pageId !== 'string') return false;
  switch (surface) {
    case 'archive':
      return YOUTUBE_VIDEO_ID.test(pageId);
    case 'ebook':
      return pageId.length <= 100 && EBOOK_PAGE_ID.test(pageId);
    case 'wiki':
    case 'scripture':
      return pageId === pageId.normalize('NFC') && TEXT_PAGE_ID.test(pageId);
    default:
      return false;
  }
}

/** Splits "surface:pageId" without checking the parts. The page ID may contain more colons. */
export function splitPageRefKey(text: string): { surface: string; pageId: string } | null {
  const colon = text.indexOf(':');
  return colon < 1 ? null : { surface: text.slice(0, colon), pageId: text.slice(colon + 1) };
}

export function pageRefKey(ref: PageRef): string {
  if (!isPageRef(ref)) throw new TypeError('Invalid PageRef');
  return `${ref.surface}:${ref.pageId}`;
}

export function parsePageRefKey(text: string): PageRef | null {
  const ref = splitPageRefKey(text);
  return isPageRef(ref) ? ref : null;
}
