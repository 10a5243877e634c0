import { APP_WEB_ORIGIN, ROOT_WEB_ORIGIN } from '@/core/contract/origins';
import { createUserSlot } from '@/core/session/userSlot';

// A link to our own website for which the app has no screen. It is stored, so that a page can offer to open it in the
// browser.

const FIRST_PARTY_PREFIXES = [`${APP_WEB_ORIGIN}/`, `${ROOT_WEB_ORIGIN}/`];
const MAX_LENGTH = 2048;

const slot = createUserSlot<string>();

export const isFirstPartyWebUrl = (url: unknown): url is string =>
  typeof url === 'string' &&
  url.length <= MAX_LENGTH &&
  FIRST_PARTY_PREFIXES.some((prefix) => url.startsWith(prefix));

export function storePendingLink(url: unknown): void {
  if (isFirstPartyWebUrl(url)) slot.set(url);
}

export const peekPendingLink = slot.peek;
export const takePendingLink = slot.take;
export const clearPendingLink = slot.clear;
export const subscribePendingLink = slot.subscribe;
