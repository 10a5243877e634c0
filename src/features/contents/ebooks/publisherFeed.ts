import { PUBLISHER_EBOOK_CHANNEL_FEED_URL } from '@/core/content/publicFileUrls';
import { type PublicStaticFailure, temporaryErrorFor } from '@/core/content/publicStatic';
import { EBOOK_PUBLISHER_HOST } from '@/core/contract/origins';
import { isRecord } from '@/core/isRecord';
import { services } from '@/core/services';
import { COMMON_LOCALE } from './ebookLocale';
import {
  assetUrlOf,
  type DropReason,
  type PublisherEbook,
  parsePublisherEbookEntry,
  textOf,
} from './publisherBook';

// The publisher's books are files on a host of their own. An invalid entry does not affect the others.

const CHANNEL_FEED_SCHEMA = 'ebook-sell.channel-feed/1';
const CHANNEL = 'quillspire';

export type PublisherFeedReason =
  | PublicStaticFailure
  | 'invalid-json'
  | 'unexpected-shape'
  | 'schema-mismatch'
  | 'channel-mismatch'
  | 'other-language';

export class PublisherFeedError extends Error {
  override readonly name = 'PublisherFeedError';

  constructor(
    readonly reason: PublisherFeedReason,
    /** The HTTP status, if the publisher's host has responded. */
    readonly status?: number,
  ) {
    super(`publisher ebook feed unavailable: ${reason}`);
  }
}

/**
 * Whether the host has answered that it does not have the file, or not for this user. Other failures may be temporary.
 */
export const isNotPublished = (error: unknown): boolean =>
  error instanceof PublisherFeedError &&
  (error.reason === 'other-language' ||
    (error.reason === 'http-error' && (error.status === 404 || error.status === 410)));

async function loadText(url: string, kind: 'json' | 'markdown', signal?: AbortSignal): Promise<string> {
  const result = await services().publicStatic.loadPublisherEbookDocument(url, kind, signal);
  if (result.state === 'body') return result.text;
  throw temporaryErrorFor(result) ?? new PublisherFeedError(result.reason, result.status);
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    throw new PublisherFeedError('invalid-json');
  }
}

/** Only these are logged. Books in other languages, and books that are not offered yet, are normal. */
const REPORTED_DROPS: Partial<Record<DropReason, string>> = {
  'invalid-entry': 'invalidEntry',
  'missing-language': 'missingLanguage',
  'ambiguous-zh-without-variants': 'ambiguousLanguage',
};

function warnOnUnsafeDrops(reasons: readonly DropReason[]): void {
  const counts = Object.entries(REPORTED_DROPS).map(([reason, name]) => [
    name,
    reasons.filter((each) => each === reason).length,
  ]);
  if (counts.every(([, count]) => count === 0)) return;
  services().telemetry.log('warn', 'publisher_ebook_entries_dropped', Object.fromEntries(counts));
}

const isLive = (entry: unknown) => isRecord(entry) && entry.channel_status === 'live';

/** Returns the books that are offered to this app, and why others were left out. */
export function parsePublisherChannelFeed(text: string, locale: string) {
  const feed = parseJson(text);
  if (!isRecord(feed)) throw new PublisherFeedError('unexpected-shape');
  if (feed.schema !== CHANNEL_FEED_SCHEMA) throw new PublisherFeedError('schema-mismatch');
  if (feed.channel !== CHANNEL) throw new PublisherFeedError('channel-mismatch');
  if (!Array.isArray(feed.books)) throw new PublisherFeedError('unexpected-shape');
  const results = feed.books.map((entry) =>
    isLive(entry) ? parsePublisherEbookEntry(entry, locale) : { book: null, reason: 'not-live' as const },
  );
  return {
    books: results.flatMap(({ book }) => book ?? []),
    drops: results.flatMap(({ reason }) => reason ?? []),
  };
}

/** The feed does not exist, or is not for this app: then there are no books, and a retry would not help. */
const hasNoFeed = (error: unknown): boolean =>
  isNotPublished(error) ||
  (error instanceof PublisherFeedError && ['schema-mismatch', 'channel-mismatch'].includes(error.reason));

/** Returns the books in one language or, if there are none, those in the common language. */
export async function fetchPublisherChannelShelf(
  locale: string,
  signal?: AbortSignal,
): Promise<PublisherEbook[]> {
  try {
    const text = await loadText(PUBLISHER_EBOOK_CHANNEL_FEED_URL, 'json', signal);
    const { books, drops } = parsePublisherChannelFeed(text, locale);
    warnOnUnsafeDrops(drops);
    return books.length > 0 ? books : parsePublisherChannelFeed(text, COMMON_LOCALE).books;
  } catch (error) {
    if (hasNoFeed(error)) return [];
    throw error;
  }
}

export async function fetchPublisherEbook(
  slug: string,
  locale: string,
  signal?: AbortSignal,
): Promise<PublisherEbook> {
  const url = `https://${EBOOK_PUBLISHER_HOST}/catalog/${encodeURIComponent(slug)}.json`;
  const entry = parseJson(await loadText(url, 'json', signal));
  const own = parsePublisherEbookEntry(entry, locale);
  const { book, reason } = own.book ? own : parsePublisherEbookEntry(entry, COMMON_LOCALE);
  if (book) return book;
  throw new PublisherFeedError(reason === 'locale-mismatch' ? 'other-language' : 'unexpected-shape');
}

export interface PublisherChapter {
  n: number;
  heading: string;
  url: string;
}

export interface PublisherReadingIndex {
  slug: string;
  title: string;
  variant: string | null;
  chapters: PublisherChapter[];
}

function parseChapter(entry: unknown): PublisherChapter[] {
  const { n, heading, url } = isRecord(entry) ? entry : {};
  const address = assetUrlOf(url);
  return typeof n === 'number' && address
    ? [{ n, heading: textOf(heading) ?? `第 ${n} 章`, url: address }]
    : [];
}

export async function fetchPublisherReadingIndex(
  url: string,
  signal?: AbortSignal,
): Promise<PublisherReadingIndex> {
  const index = parseJson(await loadText(url, 'json', signal));
  if (!isRecord(index) || !Array.isArray(index.chapters)) throw new PublisherFeedError('unexpected-shape');
  return {
    slug: textOf(index.slug) ?? '',
    title: textOf(index.title) ?? '',
    variant: textOf(index.variant),
    chapters: index.chapters.flatMap(parseChapter),
  };
}

export const fetchPublisherMarkdown = (url: string, signal?: AbortSignal) =>
  loadText(url, 'markdown', signal);
