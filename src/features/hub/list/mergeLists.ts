import type { ChatRow } from './chatRow';

/** The rows of one list of the server, as far as they are loaded. */
export interface Lane {
  rows: readonly ChatRow[];
  /** There are further rows, and they can be loaded. */
  goesOn: boolean;
}

const timeOf = ({ timestamp }: ChatRow) => Date.parse(timestamp ?? '') || 0;

/** Pinned rows first, then what happened last. Of rows with the same key, the first one counts. */
export function mergeChatRows(...lists: (readonly ChatRow[])[]): ChatRow[] {
  const known = new Map<string, ChatRow>();
  for (const row of lists.flat()) if (!known.has(row.key)) known.set(row.key, row);
  return [...known.values()].sort((a, b) => Number(b.pinned) - Number(a.pinned) || timeOf(b) - timeOf(a));
}

/**
 * Several lists as one. A list that goes on holds back what would stand behind its last row, or its next page would
 * push rows in between those that are being read.
 */
export function mergeLists(lanes: readonly Lane[]): ChatRow[] {
  const rows = mergeChatRows(...lanes.map((lane) => lane.rows));
  const ends = lanes
    .filter(({ goesOn, rows: own }) => goesOn && own.length > 0)
    .map((lane) => {
      const keys = new Set(lane.rows.map(({ key }) => key));
      return rows.findLastIndex(({ key }) => keys.has(key));
    });
  return rows.slice(0, Math.min(rows.length, ...ends.map((end) => end + 1)));
}
