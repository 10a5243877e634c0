// On phones, `fetch` ignores the `cache` option, but their HTTP cache follows the headers of the request. An iPhone's
// cache may ignore "no-store", so it is not on the disk there (`app.config.ts`).

export const disableHttpCache = (headers: Headers): void => headers.set('Cache-Control', 'no-store');

/** A cached response is used only if the server confirms it. */
export const revalidate = (headers: Headers): void => headers.set('Cache-Control', 'no-cache');
