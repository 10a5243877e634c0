import type { ChatRow } from './chatRow';

/** The loaded rows of one list of the server. */
export interface SourceList {
  rows: readonly ChatRow[];
  canLoadMore: boolean;
}

const timeOf = ({ timestamp }: ChatRow) => Date.parse(timestamp ?? '') || 0;

/** Pinned rows first, then the newest. When rows have the same key, only the first one is kept. */
export function mergeChatRows(...lists: (readonly ChatRow[])[]): ChatRow[] {
  const known = new Map<string, ChatRow>();
  for (const row of lists.flat()) if (!known.has(row.key)) known.set(row.key, row);
  return [...known.values()].sort((a, b) => Number(b.pinned) - Number(a.pinned) || timeOf(b) - timeOf(a));
}

/**
 * Merges several lists into one. While a list can load more, rows below its last row are held back, or its next page
 * would insert rows above them, where the user is reading.
 */
export function mergeLists(lists: readonly SourceList[]): ChatRow[] {
  const rows = mergeChatRows(...lists.map((list) => list.rows));
  const ends = lists
    .filter(({ canLoadMore, rows: own }) => canLoadMore && own.length > 0)
    .map((list) => {
      const keys = new Set(list.rows.map(({ key }) => key));
      return rows.findLastIndex(({ key }) => keys.has(key));
    });
  return rows.slice(0, Math.min(rows.length, ...ends.map((end) => end + 1)));
}
