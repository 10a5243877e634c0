import { EBOOK_PUBLISHER_HOST } from '@/core/contract/origins';
import { externalLinkError, parseUrl } from '@/core/contract/url';

const MAX_LENGTH = 2048;
const PICTURE_PATH = /^\/books\/.*\.(?:avif|gif|jpe?g|png|webp)$/i;

/** Returns the address if it leads to a web page and is written exactly as a browser would write it. Otherwise null. */
export function safeReaderLinkHref(candidate: string): string | null {
  if (candidate.length > MAX_LENGTH) return null;
  const url = parseUrl(candidate);
  return url?.href === candidate && externalLinkError(url) === null ? candidate : null;
}

/** Returns the address if it is an image in one of the publisher's books. The reader loads no other images. */
export function safeReaderImageUri(candidate: string): string | null {
  const url = safeReaderLinkHref(candidate) === null ? null : parseUrl(candidate);
  return url?.host === EBOOK_PUBLISHER_HOST && PICTURE_PATH.test(url.pathname) ? candidate : null;
}
