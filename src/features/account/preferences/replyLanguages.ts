/** The languages that an account can prefer, each by its own name. */
export const REPLY_LANGUAGE_NAMES: Record<string, string> = {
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
};

/** Those in which the ebooks are there. */
export const EBOOK_LANGUAGES = ['zh-Hans', 'zh-Hant', 'en'];
