import { ROOT_WEB_ORIGIN } from '@/core/contract/origins';
import { resolveIncomingCanonicalUrl } from '@/core/navigation/incomingUrl';
import { clearPendingLink, storePendingLink } from '@/core/navigation/pendingLink';
import { claimVerifyEmailUrl } from './verifyEmailLink';

/** No user has this ID, so the profile screen says that the link is broken. */
const BROKEN_PROFILE_ROUTE = '/profile/_invalid';

/**
 * Returns the route for a link from outside, and stores the link's token for the screen. A link that the app does not
 * handle is returned unchanged.
 */
export function redirectProfileSystemPath({ path }: { path: string }): string {
  clearPendingLink();
  const route = resolveIncomingCanonicalUrl(path) ?? claimVerifyEmailUrl(path);
  if (route) return route;
  if (path.startsWith(`${ROOT_WEB_ORIGIN}/u/`)) return BROKEN_PROFILE_ROUTE;
  storePendingLink(path);
  return path;
}

/** Removes the website's host, or the app's scheme. */
export const pathInApp = (url: string): string =>
  url.replace(/^https:\/\/[^/]+|^\w+:/, '').replace(/^\/*/, '/');
