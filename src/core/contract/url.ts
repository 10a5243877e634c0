export function parseUrl(text: string): URL | null {
  try {
    return new URL(text);
  } catch {
    return null;
  }
}

/** Characters and segments of a path that `new URL` may change. */
const NOT_NORMALISED = /[^\w./~%+-]|\/(\.|%2e)/i;

/**
 * Returns the path of a URL. Returns null if the URL has another origin, credentials, a query or a fragment. Lists
 * contain hundreds of URLs, and `new URL` is slow on phones, so it is only used when a simple check is not enough.
 */
export function parsePathOf(origin: string, text: string): string | null {
  const path = text.startsWith(`${origin}/`) ? text.slice(origin.length) : null;
  if (path && !NOT_NORMALISED.test(path)) return path;
  const url = parseUrl(text);
  return url?.origin === origin && url.href === origin + url.pathname ? url.pathname : null;
}

/** Returns why a link must not open outside the app, or null. The caller may have further rules. */
export function externalLinkError(url: URL) {
  if (url.protocol !== 'https:') return 'https-required';
  if (url.username || url.password) return 'userinfo-forbidden';
  if (url.port) return 'port-forbidden';
  return url.hash ? 'fragment-forbidden' : null;
}
