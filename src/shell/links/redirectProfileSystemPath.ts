import { ROOT_WEB_ORIGIN } from '@/core/contract/origins';
import { resolveIncomingCanonicalUrl } from '@/core/navigation/incomingUrl';
import { clearUnclaimedLink, parkUnclaimedLink } from '@/core/navigation/pendingLink';
import { claimVerifyEmailUrl } from './verifyEmailLink';

/** No unique id looks like this, so the profile screen says that the link is broken. */
const BROKEN_PROFILE_ROUTE = '/profile/_invalid';

/**
 * The route for an address from outside, its one-shot input parked for the screen behind it. What the app has no
 * claim on goes on to the navigator as it is.
 */
export function redirectProfileSystemPath({ path }: { path: string }): string {
  clearUnclaimedLink();
  const route = resolveIncomingCanonicalUrl(path) ?? claimVerifyEmailUrl(path);
  if (route) return route;
  if (path.startsWith(`${ROOT_WEB_ORIGIN}/u/`)) return BROKEN_PROFILE_ROUTE;
  parkUnclaimedLink(path);
  return path;
}

/** The address within the app, without the host of a web page or the app's own scheme. */
export const pathInApp = (url: string): string =>
  url.replace(/^https:\/\/[^/]+|^\w+:/, '').replace(/^\/*/, '/');
