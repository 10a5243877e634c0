import { runningSystem } from './runningSystem';

// On phones, `fetch` ignores the `cache` option, but their HTTP cache follows the headers of the request. An iPhone's
// cache may ignore "no-store", so it is not on the disk there (`app.config.ts`).

export const disableHttpCache = (headers: Headers): void => headers.set('Cache-Control', 'no-store');

/**
 * A cached response is used only if the server confirms it. With "no-cache", Android downloads it again without asking.
 * It is not known yet whether an iPhone follows "max-age=0".
 */
export const revalidate = (headers: Headers): void =>
  headers.set('Cache-Control', runningSystem.os === 'ios' ? 'no-cache' : 'max-age=0');
