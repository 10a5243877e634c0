/** Every book exists in this language. */
export const COMMON_LOCALE = 'zh-Hans';

const LOCALES: [RegExp, string][] = [
  [/^zh-(hant|tw|hk|mo)(-|$)/, 'zh-Hant'],
  [/^zh(-(hans|cn|sg)(-|$)|$)/, 'zh-Hans'],
];

const deviceLocale = () => Intl.DateTimeFormat().resolvedOptions().locale;

/** Returns the language for the user's books, as the publisher writes it. */
export function resolveEbookLocale(preferred: string | null | undefined, device = deviceLocale()): string {
  const tag = (preferred || device || 'en').replaceAll('_', '-').toLowerCase();
  return LOCALES.find(([pattern]) => pattern.test(tag))?.[1] ?? (tag.split('-')[0] || 'en');
}
