export function parseUrl(text: string): URL | null {
  try {
    return new URL(text);
  } catch {
    return null;
  }
}

/** Returns why a link must not open outside the app, or null. The caller may have further rules. */
export function externalLinkError(url: URL) {
  if (url.protocol !== 'https:') return 'https-required';
  if (url.username || url.password) return 'userinfo-forbidden';
  if (url.port) return 'port-forbidden';
  return url.hash ? 'fragment-forbidden' : null;
}
