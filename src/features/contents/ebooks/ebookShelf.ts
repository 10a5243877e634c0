import type { CatalogEbook } from '@/core/contract/records/ebooks';
import { normalizeForSearch } from '@/core/contract/typedText';
import type { PublisherEbook } from './publisherBook';

/** A book on the shelf, from the server or the publisher. */
export interface EbookShelfItem {
  slug: string;
  title: string;
  subtitle: string | null;
  coverUrl: string | null;
  /** Null when it is unknown. */
  chapterCount: number | null;
  /** Whether it can be read in the app. */
  isReadable: boolean;
}

export const shelfFromCatalog = (books: readonly CatalogEbook[]): EbookShelfItem[] =>
  books.map(({ slug, title, titleEn, coverUrl, chapterCount }) => ({
    slug,
    title,
    subtitle: titleEn,
    coverUrl,
    chapterCount,
    isReadable: true,
  }));

export const shelfFromPublisherCatalog = (books: readonly PublisherEbook[]): EbookShelfItem[] =>
  books.map(({ slug, title, subtitle, coverUrl, readingUrl }) => ({
    slug,
    title,
    subtitle,
    coverUrl,
    chapterCount: null,
    isReadable: readingUrl !== null,
  }));

/** The line below a book's title. */
export function ebookAvailabilityLabel({ chapterCount, isReadable }: EbookShelfItem): string {
  if (chapterCount !== null) return `${chapterCount} 章`;
  return isReadable ? '可在 App 内阅读' : '查看目录';
}

/** Returns the books whose title or subtitle contains the words. */
export function filterShelf(items: readonly EbookShelfItem[], searchText: string): EbookShelfItem[] {
  const wanted = normalizeForSearch(searchText);
  return items.filter(({ title, subtitle }) =>
    normalizeForSearch(`${title}\n${subtitle ?? ''}`).includes(wanted),
  );
}
