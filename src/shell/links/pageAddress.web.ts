import { APP_SCHEME, APP_WEB_ORIGIN, ROOT_WEB_ORIGIN } from '@/core/contract/origins';
import { DEFAULT_LANDING } from '@/core/navigation/screens';
import { pathInApp, redirectProfileSystemPath } from './redirectProfileSystemPath';

// In a browser, the page's URL is the link that starts the app: "/auth/qr/…" is that page of the website, and
// "/quillspire://link/home" is a link with the app's scheme. The navigator reads the URL without calling
// `redirectSystemPath`, so this module has to run before it. A URL without a path opens the first tab directly.

const SCHEME_ADDRESS = `/${APP_SCHEME}://`;
const ROOT_SITE_PATH = /^\/(u|archive|wiki|ebook)\//;

function linkOf(address: string): string {
  if (address.startsWith(SCHEME_ADDRESS)) return address.slice(1);
  return (ROOT_SITE_PATH.test(address) ? ROOT_WEB_ORIGIN : APP_WEB_ORIGIN) + address;
}

const { pathname, search, hash } = window.location;
const target =
  pathname === '/' ? DEFAULT_LANDING : redirectProfileSystemPath({ path: linkOf(pathname + search + hash) });

/** The navigator reads its first route from the page's URL. */
export const setStartRoute = (route: string) => window.history.replaceState(null, '', pathInApp(route));
export const getStartRoute = () => null;
export const clearStartRoute = () => {};

setStartRoute(target);

/** The URL of the first tab after it has opened. */
const LANDING_ADDRESS = DEFAULT_LANDING.replace(/\/\(\w+\)/g, '');

/** Whether the app opens at its first tab. */
export const isStartWithoutLink = () => target === DEFAULT_LANDING || pathInApp(target) === LANDING_ADDRESS;
