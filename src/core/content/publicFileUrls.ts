import { EBOOK_PUBLISHER_HOST, PUBLIC_FILES_HOST } from '@/core/contract/origins';
import { parseUrl } from '@/core/contract/url';
import { YOUTUBE_VIDEO_ID } from '@/core/contract/videoId';

export const PUBLISHER_EBOOK_CATALOG_URL = `https://${EBOOK_PUBLISHER_HOST}/catalog/catalog.json`;
export const PUBLISHER_EBOOK_CHANNEL_FEED_URL = `https://${EBOOK_PUBLISHER_HOST}/catalog/quillspire.json`;

export interface PublicVideoLocation {
  url: string;
  youtubeVideoId: string;
}

/**
 * Returns null unless the text is an https URL on this host with nothing but a path: no port, credentials, query or
 * fragment.
 */
function parseFileUrl(text: string, host: string): URL | null {
  const url = parseUrl(text);
  return url?.origin === `https://${host}` && url.href === url.origin + url.pathname ? url : null;
}

function parseVideoFileUrl(file: string, text: string, expectedId?: string): PublicVideoLocation | null {
  const url = parseFileUrl(text, PUBLIC_FILES_HOST);
  const youtubeVideoId = url?.pathname.split('/')[2] ?? '';
  const isFile =
    YOUTUBE_VIDEO_ID.test(youtubeVideoId) &&
    youtubeVideoId === (expectedId ?? youtubeVideoId) &&
    url?.pathname === `/tasks/${youtubeVideoId}/${file}`;
  return isFile ? { url: url.href, youtubeVideoId } : null;
}

/** Returns null unless this is the URL of a script, and of the given video. */
export const parsePublicVideoScriptUrl = (url: string, youtubeVideoId?: string) =>
  parseVideoFileUrl('script.txt', url, youtubeVideoId);

/** Returns null unless this is the URL of a video file, and of the given video. */
export const parsePublicVideoAssetUrl = (url: string, youtubeVideoId?: string) =>
  parseVideoFileUrl('video.mp4', url, youtubeVideoId);

/** Returns the normalised URL of a document or image of the ebook publisher, or null. */
export function parsePublisherEbookAssetUrl(text: string): string | null {
  const url = parseFileUrl(text, EBOOK_PUBLISHER_HOST);
  const isAsset = url && /^\/(catalog|books)\//.test(url.pathname) && !url.pathname.includes('..');
  return isAsset ? url.href : null;
}
