import { parsePublisherEbookAssetUrl } from '@/core/content/publicFileUrls';
import { isRecord } from '@/core/isRecord';

/** A book of the publisher, in the edition for one language. */
export interface PublisherEbook {
  slug: string;
  /** The persona that the book belongs to. */
  thesisId: string | null;
  language: string;
  /** The name of this edition among the book's variants. */
  variant: string | null;
  title: string;
  subtitle: string | null;
  brief: string | null;
  coverUrl: string | null;
  prefaceUrl: string | null;
  readingUrl: string | null;
}

export type DropReason =
  'invalid-entry' | 'missing-language' | 'ambiguous-zh-without-variants' | 'locale-mismatch' | 'not-live';

type EntryResult = { book: PublisherEbook; reason: null } | { book: null; reason: DropReason };

export const textOf = (value: unknown): string | null =>
  typeof value === 'string' && value.trim() ? value : null;
export const assetUrlOf = (value: unknown): string | null =>
  typeof value === 'string' ? parsePublisherEbookAssetUrl(value) : null;

const drop = (reason: DropReason): EntryResult => ({ book: null, reason });

/** Whether a book without variants is written in that language. */
function isIn(language: string, locale: string): boolean {
  const tag = language.replaceAll('_', '-').toLowerCase();
  return locale === 'en' ? tag.startsWith('en') : tag === locale.toLowerCase();
}

/** Returns the edition for one language from an entry of the catalogue, or the reason why there is none. */
export function parsePublisherEbookEntry(entry: unknown, locale: string): EntryResult {
  const slug = isRecord(entry) ? textOf(entry.slug) : null;
  if (!isRecord(entry) || !slug) return drop('invalid-entry');
  const language = textOf(entry.language);
  if (!language) return drop('missing-language');

  const { variants } = entry;
  const edition = isRecord(variants) && Object.hasOwn(variants, locale) ? variants[locale] : undefined;
  if (isRecord(variants)) {
    if (!isRecord(edition)) return drop('locale-mismatch');
  } else if (language.toLowerCase() === 'zh') return drop('ambiguous-zh-without-variants');
  else if (!isIn(language, locale)) return drop('locale-mismatch');

  const pick = (name: string, read: (value: unknown) => string | null) =>
    (isRecord(edition) ? read(edition[name]) : null) ?? read(entry[name]);
  const isNamed = isRecord(edition) || locale.startsWith('zh-');
  return {
    reason: null,
    book: {
      slug,
      thesisId: textOf(entry.thesis_id),
      language,
      variant: isNamed ? locale : null,
      title: pick('title', textOf) ?? slug,
      subtitle: pick('subtitle', textOf),
      brief: pick('brief', textOf),
      coverUrl: pick('cover_url', assetUrlOf),
      prefaceUrl: pick('preface_url', assetUrlOf),
      readingUrl: pick('reading_url', assetUrlOf),
    },
  };
}
