import { PROFILE_QR_CANONICAL_ORIGIN, PROFILE_QR_CANONICAL_PATH_PREFIX } from '@/core/contract/links';
import { screenRoute } from './screens';

const PREFIX = PROFILE_QR_CANONICAL_ORIGIN + PROFILE_QR_CANONICAL_PATH_PREFIX;
const UNIQUE_ID = /^[a-z0-9][a-z0-9_]{5,28}[a-z0-9]$/;

export const isUniqueId = (text: string): boolean => UNIQUE_ID.test(text);

/** Accepts profile URLs only in the exact form that profile QR codes contain. */
export function parseCanonicalProfileUrl(url: string): { uniqueId: string } | null {
  if (!url.startsWith(PREFIX) || !url.endsWith('/')) return null;
  const uniqueId = url.slice(PREFIX.length, -1);
  return isUniqueId(uniqueId) ? { uniqueId } : null;
}

export const isCanonicalOwnProfileUrl = (
  url: string | null | undefined,
  uniqueId: string | null | undefined,
): boolean => !!url && !!uniqueId && parseCanonicalProfileUrl(url)?.uniqueId === uniqueId;

export function canonicalProfileAppRoute(url: string): string | null {
  const profile = parseCanonicalProfileUrl(url);
  return profile && screenRoute('MSG_PUBLIC_PROFILE').replace('[uniqueId]', profile.uniqueId);
}
