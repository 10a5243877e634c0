// Names that users may not take: those of the product, its founder and his other brand, words that suggest authority,
// and insults.

import { normalizeEntry } from './typedText';

export const PROTECTED_DISPLAY_NICKNAME_TERMS = [
  '柯明远',
  '柯明遠',
  '青翎远岫堂',
  '青翎遠岫堂',
  'quillspire',
  '管理员',
  '管理員',
  'admin',
] as const;

/** These match anywhere in a unique ID. Do not add words that ordinary names contain. */
export const PROTECTED_UNIQUE_ID_SUBSTRINGS = [
  'darvisk',
  'orvanteli',
  'kestrimon',
  'fenwhist',
  'quill',
  'spire',
  'admin',
  'administrator',
  'moderator',
  'official',
  'owner',
  'root',
  'staff',
  'support',
  'system',
  'security',
  'billing',
  'payment',
  'verify',
  'verified',
  'porn',
  'hentai',
  'erotic',
  'orgasm',
  'fuck',
  'bullshit',
  'bitch',
  'cunt',
  'asshole',
  'bastard',
  'pussy',
  'whore',
  'slut',
  'wanker',
  'gangrape',
  'molest',
  'pedophile',
  'nazi',
  'nigger',
  'faggot',
  'scam',
  'fraud',
  'phish',
] as const;

export const PROTECTED_UNIQUE_ID_EXACT = ['api', 'app', 'help', 'www'] as const;

/**
 * Returns the same text for different spellings of a name: in lower case, with normal-width letters, and without
 * spaces, punctuation or invisible characters.
 */
export const canonicalProtectedIdentityText = (text: string): string =>
  normalizeEntry(text)
    .toLowerCase()
    .replace(/[\p{Z}\p{P}\p{S}]/gu, '');

export function containsProtectedDisplayNicknameTerm(nickname: string): boolean {
  const canonical = canonicalProtectedIdentityText(nickname);
  return PROTECTED_DISPLAY_NICKNAME_TERMS.some((term) =>
    canonical.includes(canonicalProtectedIdentityText(term)),
  );
}

export function containsProtectedUniqueIdTerm(uniqueId: string): boolean {
  const id = uniqueId.normalize('NFKC').trim().toLowerCase();
  const joined = id.replaceAll('_', '');
  return (
    PROTECTED_UNIQUE_ID_SUBSTRINGS.some((term) => joined.includes(term)) ||
    PROTECTED_UNIQUE_ID_EXACT.some((term) => id === term || id.startsWith(`${term}_`))
  );
}
