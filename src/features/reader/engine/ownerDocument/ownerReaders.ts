import { isNonEmptyString } from '@/core/content/ownerDocument';
import { EBOOK_PUBLISHER_DOCUMENT_SCHEMA } from '@/core/contract/content';
import { isRecord } from '@/core/isRecord';
import { adaptOwnerReaderProjection } from './adaptOwnerReaderProjection';
import type { CaptureDimensions } from './captureContext';
import type { OwnerReaderResult } from './ownerReaderResult';

// Each function here checks one kind of response from the server, and returns its text for the reader. Users who are not
// signed in get wiki pages and scriptures without the data for excerpts. They can only copy the text.

export const API_1_9_OWNER_READER_REVIEWED_SOURCE_ENABLED = true;

const VARIANTS = ['default', 'zh-Hans', 'zh-Hant'];

export const adaptWikiPageOwnerReader = (
  page: unknown,
  slug: string,
  markdown: string,
  enabled = API_1_9_OWNER_READER_REVIEWED_SOURCE_ENABLED,
): OwnerReaderResult =>
  adaptOwnerReaderProjection(
    page,
    { surface: 'wiki', sourceKind: 'wiki_release', pageId: slug, rawTextMustEqualProjection: false, enabled },
    markdown,
    true,
  );

export const adaptScriptureReaderDocument = (
  document: unknown,
  slug: string,
  contentLocale: string,
  markdown: string,
  enabled = API_1_9_OWNER_READER_REVIEWED_SOURCE_ENABLED,
): OwnerReaderResult =>
  adaptOwnerReaderProjection(
    document,
    {
      surface: 'scripture',
      sourceKind: 'scripture_release',
      pageId: slug,
      contentLocale,
      rawTextMustEqualProjection: false,
      enabled,
    },
    markdown,
    true,
  );

/**
 * A chapter from the server's own catalogue. Chapter 0 can be read, but no excerpts can be saved from it, because it
 * has no chapter key.
 */
export function adaptEbookReadingChapterOwnerReader(
  chapter: unknown,
  content: string,
  enabled = API_1_9_OWNER_READER_REVIEWED_SOURCE_ENABLED,
): OwnerReaderResult {
  const { n, variantKey } = isRecord(chapter) ? chapter : {};
  const isNumbered = Number.isInteger(n) && Number(n) > 0;
  if (enabled && !(isNumbered && isNonEmptyString(variantKey) && VARIANTS.includes(variantKey))) {
    return { kind: 'copy-only', text: content, markdown: true, reason: 'identity-mismatch' };
  }
  return adaptOwnerReaderProjection(
    chapter,
    {
      surface: 'ebook',
      sourceKind: 'ebook_release',
      variantKey: String(variantKey),
      captureDimensions: { variantKey: String(variantKey), chapterKey: String(n) },
      rawTextMustEqualProjection: true,
      enabled,
    },
    content,
    true,
  );
}

/** The part of an edition that a publisher's document contains; null when it is neither a chapter nor the preface. */
export function publisherDocumentDimensions(identity: unknown, variantKey: string): CaptureDimensions | null {
  if (!isRecord(identity)) return null;
  const { kind, chapterKey, sectionKey } = identity;
  if (kind === 'chapter' && isNonEmptyString(chapterKey)) return { variantKey, chapterKey };
  return kind === 'preface' && sectionKey === 'preface' ? { variantKey, sectionKey } : null;
}

export function adaptEbookPublisherDocumentOwnerReader(
  document: unknown,
  request: { editionSlug: string; documentKey: string; variantKey: string },
): OwnerReaderResult {
  const projection = isRecord(document) ? document.projection : null;
  if (!isRecord(document) || !isRecord(projection) || typeof projection.text !== 'string') {
    return { kind: 'copy-only', text: '', markdown: false, reason: 'owner-group-missing' };
  }
  const { text } = projection;
  const identity = document.document;
  const captureDimensions = publisherDocumentDimensions(identity, request.variantKey);
  const isRequested =
    document.schema === EBOOK_PUBLISHER_DOCUMENT_SCHEMA &&
    document.editionSlug === request.editionSlug &&
    document.variantKey === request.variantKey &&
    isRecord(identity) &&
    identity.key === request.documentKey;
  if (!isRequested || !captureDimensions) {
    return { kind: 'copy-only', text, markdown: false, reason: 'identity-mismatch' };
  }
  return adaptOwnerReaderProjection(
    document,
    {
      surface: 'ebook',
      sourceKind: 'publisher_release',
      variantKey: request.variantKey,
      captureDimensions,
      rawTextMustEqualProjection: true,
      enabled: true,
    },
    text,
    false,
  );
}
