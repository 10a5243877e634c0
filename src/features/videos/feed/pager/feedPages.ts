/** How much of a page must be visible for it to count as the page in view. */
const IN_VIEW_SHARE = 0.6;

/** The page that is mostly visible, or null between two pages. */
export function pageInView(offset: number, pageHeight: number, pageCount: number): number | null {
  const page = Math.round(offset / pageHeight);
  const isInView = Math.abs(offset / pageHeight - page) <= 1 - IN_VIEW_SHARE;
  return isInView && page >= 0 && page < pageCount ? page : null;
}

/** The place of the pages in the list. */
export interface Column {
  shownId: number | undefined;
  shownPage: number;
  /** By how many pages all of them are moved up. If it is negative, the list starts with that many empty places. */
  shift: number;
}

/** Keeps the shown page in its place when pages are added or removed above it. */
export function moveColumn(
  column: Column,
  items: readonly { id: number }[],
  shownPage: number,
  keepsPosition: boolean,
): Column {
  const shownId = items[shownPage]?.id;
  const page = items.findIndex(({ id }) => id === column.shownId);
  const shift = !keepsPosition ? 0 : page < 0 ? column.shift : column.shift + page - column.shownPage;
  return shownId === column.shownId && shownPage === column.shownPage && shift === column.shift
    ? column
    : { shownId, shownPage, shift };
}

/** One page before the shown one and two after it. Even a quick second swipe then finds its page rendered. */
const PAGES_BEFORE = 1;
const PAGES_AFTER = 2;

/**
 * The pages to render. `centre` follows the shown page with a delay. After a jump to a distant page, only that page is
 * rendered until `centre` has followed, so that it appears sooner.
 */
export function renderedPages<Item>(
  items: readonly Item[],
  shownPage: number,
  centre: number,
): readonly Item[] {
  const isNear = centre >= 0 && Math.abs(shownPage - centre) <= 1;
  return isNear
    ? items.slice(Math.max(0, centre - PAGES_BEFORE), centre + PAGES_AFTER + 1)
    : items.slice(shownPage, shownPage + 1);
}

/** The ID of the item that each row renders, or null for an empty row. */
export type Rows = readonly (number | null)[];

/**
 * Assigns a row to each ID. An ID keeps its row when its page moves. A new ID takes a row that is no longer needed, and
 * reuses its views.
 */
export function assignRows(rows: Rows, keys: readonly number[]): Rows {
  const newKeys = keys.filter((key) => !rows.includes(key));
  if (newKeys.length === 0 && rows.every((key) => key === null || keys.includes(key))) return rows;
  const next = rows.map((key) => (key !== null && keys.includes(key) ? key : (newKeys.shift() ?? null)));
  return [...next, ...newKeys];
}
