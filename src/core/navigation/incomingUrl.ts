import { claimNativeLinkUrl } from './nativeLink';
import { canonicalProfileAppRoute } from './profileUrl';
import { claimWebQrLoginUrl } from './webQrLogin';

/** The screen that an address from outside opens, its input parked; null when the app has none for it. */
export function resolveAndroidIncomingUrl(url: string | null | undefined): string | null {
  if (!url) return null;
  return canonicalProfileAppRoute(url) ?? claimWebQrLoginUrl(url) ?? claimNativeLinkUrl(url);
}

export { resolveAndroidIncomingUrl as resolveIncomingCanonicalUrl };
