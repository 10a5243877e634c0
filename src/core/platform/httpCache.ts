// A phone's `fetch` ignores the `cache` option; its cache listens to the request's headers. An iPhone's may
// not listen to the first, and so it has none on the disk (`app.config.ts`).

export const disableHttpCache = (headers: Headers): void => headers.set('Cache-Control', 'no-store');

/** What the cache has counts only when the server says so. */
export const revalidate = (headers: Headers): void => headers.set('Cache-Control', 'no-cache');
