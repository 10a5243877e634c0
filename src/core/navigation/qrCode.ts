import { WEB_QR_LOGIN_CANONICAL_ORIGIN, WEB_QR_LOGIN_CANONICAL_PATH_PREFIX } from '@/core/contract/links';
import { parseCanonicalProfileUrl } from './profileUrl';

export const WEB_QR_LOGIN_PREFIX = WEB_QR_LOGIN_CANONICAL_ORIGIN + WEB_QR_LOGIN_CANONICAL_PATH_PREFIX;
const TRANSACTION_ID = /^[A-Za-z0-9_-]{43,128}$/;

export type QrClassification =
  { kind: 'profile'; uniqueId: string } | { kind: 'web-login'; transactionId: string };

/** Returns what a scanned QR code is for. Null if it is not exactly one of ours. */
export function classifyQuillspireQr(text: string): QrClassification | null {
  const profile = parseCanonicalProfileUrl(text);
  if (profile) return { kind: 'profile', uniqueId: profile.uniqueId };
  if (!text.startsWith(WEB_QR_LOGIN_PREFIX)) return null;
  const transactionId = text.slice(WEB_QR_LOGIN_PREFIX.length);
  return TRANSACTION_ID.test(transactionId) ? { kind: 'web-login', transactionId } : null;
}
