import { claimNativeLinkUrl } from './nativeLink';
import { canonicalProfileAppRoute } from './profileUrl';
import { claimWebQrLoginUrl } from './webQrLogin';

/**
 * Returns the app's route for a link from outside, and null if there is none. Stores the details of the link for the
 * screen that opens.
 */
export function resolveAndroidIncomingUrl(url: string | null | undefined): string | null {
  if (!url) return null;
  return canonicalProfileAppRoute(url) ?? claimWebQrLoginUrl(url) ?? claimNativeLinkUrl(url);
}

export { resolveAndroidIncomingUrl as resolveIncomingCanonicalUrl };
