/** The languages in which the AI can reply, each with its own name. */
export const SUPPORTED_LANGUAGE_NAMES = {
  'zh-Hans': '简体中文',
  'zh-Hant': '繁體中文',
  en: 'English',
  ja: '日本語',
  ko: '한국어',
  th: 'ไทย',
  vi: 'Tiếng Việt',
  my: 'မြန်မာဘာသာ',
  km: 'ភាសាខ្មែរ',
  lo: 'ພາສາລາວ',
  si: 'සිංහල',
  bo: 'བོད་སྐད།',
  mn: 'Монгол хэл',
  ne: 'नेपाली',
  hi: 'हिन्दी',
  bn: 'বাংলা',
  id: 'Bahasa Indonesia',
  ru: 'Русский',
} as const;

export type SupportedLanguage = keyof typeof SUPPORTED_LANGUAGE_NAMES;
export const SUPPORTED_LANGUAGES = Object.keys(SUPPORTED_LANGUAGE_NAMES) as readonly SupportedLanguage[];
export const DEFAULT_REPLY_LANGUAGE: SupportedLanguage = 'zh-Hans';

/** Returns the language's own name, or the code when the language is unknown. */
export const languageName = (code: string): string =>
  (SUPPORTED_LANGUAGE_NAMES as Partial<Record<string, string>>)[code] ?? code;
