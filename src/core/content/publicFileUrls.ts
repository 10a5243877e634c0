import { EBOOK_PUBLISHER_HOST, PUBLIC_FILES_HOST } from '@/core/contract/origins';
import { parsePathOf } from '@/core/contract/url';
import { YOUTUBE_VIDEO_ID } from '@/core/contract/videoId';

const FILES_ORIGIN = `https://${PUBLIC_FILES_HOST}`;
const PUBLISHER_ORIGIN = `https://${EBOOK_PUBLISHER_HOST}`;

export const PUBLISHER_EBOOK_CATALOG_URL = `${PUBLISHER_ORIGIN}/catalog/catalog.json`;
export const PUBLISHER_EBOOK_CHANNEL_FEED_URL = `${PUBLISHER_ORIGIN}/catalog/quillspire.json`;

export interface PublicVideoLocation {
  url: string;
  youtubeVideoId: string;
}

function parseVideoFileUrl(file: string, text: string, expectedId?: string): PublicVideoLocation | null {
  const path = parsePathOf(FILES_ORIGIN, text);
  const youtubeVideoId = path?.split('/')[2] ?? '';
  const isFile =
    YOUTUBE_VIDEO_ID.test(youtubeVideoId) &&
    youtubeVideoId === (expectedId ?? youtubeVideoId) &&
    path === `/tasks/${youtubeVideoId}/${file}`;
  return isFile ? { url: FILES_ORIGIN + path, youtubeVideoId } : null;
}

/** Returns null unless this is the URL of a script, and of the given video. */
export const parsePublicVideoScriptUrl = (url: string, youtubeVideoId?: string) =>
  parseVideoFileUrl('script.txt', url, youtubeVideoId);

/** Returns null unless this is the URL of a video file, and of the given video. */
export const parsePublicVideoAssetUrl = (url: string, youtubeVideoId?: string) =>
  parseVideoFileUrl('video.mp4', url, youtubeVideoId);

/** Returns the normalised URL of a document or image of the ebook publisher, or null. */
export function parsePublisherEbookAssetUrl(text: string): string | null {
  const path = parsePathOf(PUBLISHER_ORIGIN, text);
  return path && /^\/(catalog|books)\//.test(path) && !path.includes('..') ? PUBLISHER_ORIGIN + path : null;
}
