import { EBOOK_PUBLISHER_HOST, PUBLIC_FILES_HOST } from '@/core/contract/origins';
import { parseUrl } from '@/core/contract/url';
import { YOUTUBE_VIDEO_ID } from '@/core/contract/videoId';

export const PUBLISHER_EBOOK_CATALOG_URL = `https://${EBOOK_PUBLISHER_HOST}/catalog/catalog.json`;
export const PUBLISHER_EBOOK_CHANNEL_FEED_URL = `https://${EBOOK_PUBLISHER_HOST}/catalog/quillspire.json`;

export interface PublicVideoLocation {
  url: string;
  youtubeVideoId: string;
}

/** The address, if it is an https one of this host and nothing but a path: no port, name, query or fragment. */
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

/** The address of a video's script (of the given video), or null. */
export const parsePublicVideoScriptUrl = (url: string, youtubeVideoId?: string) =>
  parseVideoFileUrl('script.txt', url, youtubeVideoId);

/** The address of a video's file (of the given video), or null. */
export const parsePublicVideoAssetUrl = (url: string, youtubeVideoId?: string) =>
  parseVideoFileUrl('video.mp4', url, youtubeVideoId);

/** The normalised address of a document or picture of the ebook publisher, or null. */
export function parsePublisherEbookAssetUrl(text: string): string | null {
  const url = parseFileUrl(text, EBOOK_PUBLISHER_HOST);
  const isAsset = url && /^\/(catalog|books)\//.test(url.pathname) && !url.pathname.includes('..');
  return isAsset ? url.href : null;
}
