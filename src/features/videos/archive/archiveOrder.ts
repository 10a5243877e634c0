import { isBeforeContentEpoch } from '@/core/config/contentEpoch';
import type { ArchiveItem, ArchivePage, ArchivePlaylist } from '@/core/contract/records/videos';

// The server returns the archive in pages, newest first. The app does all other sorting.

export const PAGE_SIZE = 20;
/** More videos are loaded when fewer than this many are left before or after the active one. */
export const PREFETCH_TAIL = 3;

/** The playlist of all videos. It exists only in the app. */
export const ALL_FEED_PLAYLIST_ID = -1;
export const ALL_FEED_NAME_ZH = '全部';
/** Contains the videos that belong to no series. */
export const OTHER_PLAYLIST_ID = 0;

const HIDDEN_PLAYLIST_ID = 9;
/** Playlists with these names are hidden whatever their ID is. */
const HIDDEN_PLAYLIST_NAMES = new Set(['灯下短札', '燈下短札', '后台试播']);

export type FeedOrder = 'desc' | 'asc';
export const DEFAULT_FEED_ORDER: FeedOrder = 'desc';
export const flipOrder = (order: FeedOrder): FeedOrder => (order === 'desc' ? 'asc' : 'desc');

export const allFeedPlaylist = (totalItems: number, color: string): ArchivePlaylist => ({
  id: ALL_FEED_PLAYLIST_ID,
  nameZh: ALL_FEED_NAME_ZH,
  nameEn: 'All',
  isSerial: false,
  color,
  itemCount: Math.max(0, totalItems),
});

export const isAllFeed = (playlist: ArchivePlaylist | null | undefined): boolean =>
  playlist?.id === ALL_FEED_PLAYLIST_ID;

const isHidden = ({ id, nameZh }: ArchivePlaylist) =>
  id === HIDDEN_PLAYLIST_ID || HIDDEN_PLAYLIST_NAMES.has(nameZh.replace(/\s/g, ''));

/**
 * The visible playlists in the server's order. The playlist of videos that belong to no series comes last, and is left
 * out while it is empty.
 */
export const shownPlaylists = (playlists: readonly ArchivePlaylist[]): ArchivePlaylist[] =>
  playlists
    .filter((playlist) => !isHidden(playlist))
    .filter(({ id, itemCount }) => id !== OTHER_PLAYLIST_ID || itemCount > 0)
    .sort((a, b) => Number(a.id === OTHER_PLAYLIST_ID) - Number(b.id === OTHER_PLAYLIST_ID));

/** The visible playlists, with the series sorted by ID. */
export function orderPlaylists(playlists: readonly ArchivePlaylist[]): ArchivePlaylist[] {
  const rank = ({ id }: ArchivePlaylist) => (id === OTHER_PLAYLIST_ID ? Number.POSITIVE_INFINITY : id);
  return shownPlaylists(playlists).sort((a, b) => (rank(a) === rank(b) ? 0 : rank(a) - rank(b)));
}

/** Sorted by publication date, then by ID. */
export function orderItems(
  items: readonly ArchiveItem[],
  order: FeedOrder = DEFAULT_FEED_ORDER,
): ArchiveItem[] {
  const newestFirst = [...items].sort(
    (a, b) => Date.parse(b.publishedAt) - Date.parse(a.publishedAt) || b.id - a.id,
  );
  return order === 'desc' ? newestFirst : newestFirst.reverse();
}

/**
 * Merges pages into one list. A new publication moves other items to the next page, so pages may contain the same item.
 */
export function mergePages(pages: readonly ArchivePage[], order?: FeedOrder): ArchiveItem[] {
  const byId = new Map<number, ArchiveItem>();
  for (const item of pages.flatMap(({ items }) => items)) {
    if (!byId.has(item.id) && !isBeforeContentEpoch(item.publishedAt)) byId.set(item.id, item);
  }
  return orderItems([...byId.values()], order);
}

export const pageReachesContentEpoch = ({ items }: Pick<ArchivePage, 'items'>): boolean =>
  items.some(({ publishedAt }) => isBeforeContentEpoch(publishedAt));

export const initialArchivePage = (): number => 1;

export const nextArchivePage = (page: number, totalPages: number): number | undefined =>
  page < totalPages ? page + 1 : undefined;

export const previousArchivePage = (page: number): number | undefined => (page > 1 ? page - 1 : undefined);

/**
 * The page that contains the episode, if all episodes were published in order. For an invalid episode number, the last
 * page.
 */
export function archivePageForEpisode(totalItems: number, episodeNumber: number, pageSize: number): number {
  if (pageSize <= 0) return 1;
  const isValid = episodeNumber > 0 && episodeNumber <= totalItems;
  const newerCount = isValid ? totalItems - episodeNumber : totalItems - 1;
  return Math.max(1, Math.ceil((newerCount + 1) / pageSize));
}

/** An index beyond one end continues at the other end. */
export const wrapIndex = (index: number, count: number): number =>
  count > 0 ? ((index % count) + count) % count : 0;
