// Names that nobody may take: the product, its founder and his other brand, words of authority, insults.

import { plainEntry } from './typedText';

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

/** Looked for anywhere in a unique id, so a word that ordinary names contain does more harm here than good. */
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
 * One spelling for all the ways to write a name: full-width letters, capitals, spaces, marks and unseen signs
 * in between.
 */
export const canonicalProtectedIdentityText = (text: string): string =>
  plainEntry(text)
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
