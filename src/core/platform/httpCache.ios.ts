// On an iPhone, `fetch` ignores the `cache` option. The HTTP cache follows the headers of the request, but may ignore
// "no-store", so it is not on the disk (`plugins/ios/withoutDiskCache.ts`).

export const disableHttpCache = (headers: Headers): void => headers.set('Cache-Control', 'no-store');

/** A cached response is used only if the server confirms it. It is not known yet whether "max-age=0" would do the same. */
export const revalidate = (headers: Headers): void => headers.set('Cache-Control', 'no-cache');
