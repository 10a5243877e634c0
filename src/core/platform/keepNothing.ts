/** A phone's `fetch` ignores the `cache` option; its cache on the disk listens to the request's headers. */
export const keepNothing = (headers: Headers): void => headers.set('Cache-Control', 'no-store');
