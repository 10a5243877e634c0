/** What every book is there for. */
export const COMMON_LOCALE = 'zh-Hans';

const LOCALES: [RegExp, string][] = [
  [/^zh-(hant|tw|hk|mo)(-|$)/, 'zh-Hant'],
  [/^zh(-(hans|cn|sg)(-|$)|$)/, 'zh-Hans'],
];

const deviceLocale = () => Intl.DateTimeFormat().resolvedOptions().locale;

/** The language of books for somebody, as the publisher names it. */
export function resolveEbookLocale(preferred: string | null | undefined, device = deviceLocale()): string {
  const tag = (preferred || device || 'en').replaceAll('_', '-').toLowerCase();
  return LOCALES.find(([pattern]) => pattern.test(tag))?.[1] ?? (tag.split('-')[0] || 'en');
}
