import { APP_SCHEME, APP_WEB_ORIGIN, ROOT_WEB_ORIGIN } from '@/core/contract/origins';
import { DEFAULT_LANDING } from '@/core/navigation/screens';
import { pathInApp, redirectProfileSystemPath } from './redirectProfileSystemPath';

// In a browser the address of the page is the link that starts the app: "/auth/qr/…" stands for that page of our web
// site, "/quillspire://link/home" for a link with the app's scheme. The navigator reads the address by itself and
// asks nobody, so this runs before it. The page without a path is the landing itself, and not a way round to it.

const SCHEME_ADDRESS = `/${APP_SCHEME}://`;
const ROOT_SITE_PATH = /^\/(u|archive|wiki|ebook)\//;

function linkOf(address: string): string {
  if (address.startsWith(SCHEME_ADDRESS)) return address.slice(1);
  return (ROOT_SITE_PATH.test(address) ? ROOT_WEB_ORIGIN : APP_WEB_ORIGIN) + address;
}

const { pathname, search, hash } = window.location;
const target =
  pathname === '/' ? DEFAULT_LANDING : redirectProfileSystemPath({ path: linkOf(pathname + search + hash) });

/** The navigator opens whatever address it finds. */
export const startAt = (route: string) => window.history.replaceState(null, '', pathInApp(route));
export const chosenStart = () => null;
export const forgetStart = () => {};

startAt(target);

/** Where the navigator shows the landing after the first start. */
const LANDING_ADDRESS = DEFAULT_LANDING.replace(/\/\(\w+\)/g, '');

/** Whether the app opens where it does by itself. */
export const isStartWithoutLink = () => target === DEFAULT_LANDING || pathInApp(target) === LANDING_ADDRESS;
