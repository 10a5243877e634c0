// The books on the app's own server. The publisher's books come from another host.

import { listOf, name, number, optional, or, orNull, type Parsed, record, text, typed } from '../parsers';
import { ownerDocumentFields } from './documents';
import type { DomainOperations } from './operationRecords';

/**
 * Only `slug` and `title` have no null fallback. A list must cope with a book that has no cover,
 * chapter count or persona.
 */
const book = record({
  slug: text,
  title: name,
  titleEn: orNull(name),
  coverUrl: orNull(text),
  chapterCount: orNull(number),
  personaSlug: orNull(text),
});
export type CatalogEbook = Parsed<typeof book>;

/**
 * `chapterCount` is read independently of `chapters` and falls back to 0, so it can be 0 although
 * `chapters` has entries.
 */
const toc = record({
  title: or(name, ''),
  chapterCount: or(number, 0),
  chapters: listOf(record({ n: number, heading: or(name, '') })),
});
export type EbookToc = Parsed<typeof toc>;

/**
 * The spread adds the fields for signed-in users, such as `projection`. Each may be undefined, so
 * a reader must also work with `content` alone.
 */
const chapter = record({ n: number, content: text, variantKey: optional(text), ...ownerDocumentFields });
export type EbookReadingChapter = Parsed<typeof chapter>;

/** By default, the server chooses the edition. */
const variant = typed<{ variant?: string }>();

export const ebookOperations = {
  listPublicEbooks: { response: record({ items: listOf(book) }) },
  getPublicEbookToc: { query: variant, response: toc },
  getEbookReadingChapter: { query: variant, response: chapter },
} satisfies DomainOperations;
