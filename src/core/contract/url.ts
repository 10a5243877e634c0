export function parseUrl(text: string): URL | null {
  try {
    return new URL(text);
  } catch {
    return null;
  }
}

/** What a link needs before it may lead out of the app, whatever else a policy asks; null when it has it all. */
export function outsideLinkFault(url: URL) {
  if (url.protocol !== 'https:') return 'https-required';
  if (url.username || url.password) return 'userinfo-forbidden';
  if (url.port) return 'port-forbidden';
  return url.hash ? 'fragment-forbidden' : null;
}
