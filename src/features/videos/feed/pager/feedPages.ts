/** How much of a page must be in view for it to be the one that is shown. */
const IN_VIEW_SHARE = 0.6;

/** The page that is mostly in view; null between two of them. */
export function pageInView(offset: number, pageHeight: number, pageCount: number): number | null {
  const page = Math.round(offset / pageHeight);
  const isInView = Math.abs(offset / pageHeight - page) <= 1 - IN_VIEW_SHARE;
  return isInView && page >= 0 && page < pageCount ? page : null;
}

/** The pages of the list, one under the other. */
export interface Column {
  shownId: number | undefined;
  shownPage: number;
  /** How many pages lie above the list's beginning. Less than 0 when it begins with as many empty places. */
  shift: number;
}

/** Leaves the page that was shown where it is in the list, whatever comes or goes above it. */
export function moveColumn(
  column: Column,
  items: readonly { id: number }[],
  shownPage: number,
  isHeld: boolean,
): Column {
  const shownId = items[shownPage]?.id;
  const page = items.findIndex(({ id }) => id === column.shownId);
  const shift = !isHeld ? 0 : page < 0 ? column.shift : column.shift + page - column.shownPage;
  return shownId === column.shownId && shownPage === column.shownPage && shift === column.shift
    ? column
    : { shownId, shownPage, shift };
}

/** One before the shown page and two after it: a quick second swipe finds its page ready. */
const PAGES_BEFORE = 1;
const PAGES_AFTER = 2;

/** The pages around `centre`, as long as the shown one is among them or beside them; else that one alone. */
export function drawnPages<Item>(items: readonly Item[], shownPage: number, centre: number): readonly Item[] {
  const isNear = centre >= 0 && Math.abs(shownPage - centre) <= 1;
  return isNear
    ? items.slice(Math.max(0, centre - PAGES_BEFORE), centre + PAGES_AFTER + 1)
    : items.slice(shownPage, shownPage + 1);
}

/** What each row of the list draws, by its key; null for a row that draws nothing. */
export type Rows = readonly (number | null)[];

/**
 * Gives every key a row. One that has a row keeps it, wherever its page has moved to; a new one takes over the row of
 * one that is no longer drawn, with all the views in it.
 */
export function assignRows(rows: Rows, keys: readonly number[]): Rows {
  const newcomers = keys.filter((key) => !rows.includes(key));
  if (newcomers.length === 0 && rows.every((key) => key === null || keys.includes(key))) return rows;
  const next = rows.map((key) => (key !== null && keys.includes(key) ? key : (newcomers.shift() ?? null)));
  return [...next, ...newcomers];
}
