// On Android, `fetch` ignores the `cache` option, but its HTTP cache follows the headers of the request.

export const disableHttpCache = (headers: Headers): void => headers.set('Cache-Control', 'no-store');

/** A cached response is used only if the server confirms it. With "no-cache", Android would download it again. */
export const revalidate = (headers: Headers): void => headers.set('Cache-Control', 'max-age=0');
