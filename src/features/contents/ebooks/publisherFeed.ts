import { PUBLISHER_EBOOK_CHANNEL_FEED_URL } from '@/core/content/publicFileUrls';
import { type PublicStaticRefusal, temporaryErrorFor } from '@/core/content/publicStatic';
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

// The publisher's books lie as files on a host of their own. A spoilt entry never takes the others with it.

const CHANNEL_FEED_SCHEMA = 'ebook-sell.channel-feed/1';
const CHANNEL = 'quillspire';

export type PublisherFeedReason =
  | PublicStaticRefusal
  | 'invalid-json'
  | 'unexpected-shape'
  | 'schema-mismatch'
  | 'channel-mismatch'
  | 'other-language';

export class PublisherFeedError extends Error {
  override readonly name = 'PublisherFeedError';

  constructor(
    readonly reason: PublisherFeedReason,
    /** What the host has answered, if it has. */
    readonly status?: number,
  ) {
    super(`publisher ebook feed unavailable: ${reason}`);
  }
}

/** The host has answered that it does not have it for this reader. Any other failure may be over in a moment. */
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

/** Expected are books in other languages, and those that are not offered yet. */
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

/** The books that are offered to this app, and why others are left out. */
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

/** Not there, or not for this app: then the shop is empty, which no retry would change. */
const isNoShop = (error: unknown): boolean =>
  isNotPublished(error) ||
  (error instanceof PublisherFeedError && ['schema-mismatch', 'channel-mismatch'].includes(error.reason));

/** The shop's books for a language or, where it has none, those that are there for everybody. */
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
    if (isNoShop(error)) return [];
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
