import type { Paginator } from './createPaginator';
import { pagesBetween } from './paginateReaderBlocks';

/** The length of the text in which the previous page is searched first. */
const SEARCHED_LENGTH = 2000;

/** Where a page has to start, so that it is full and ends at `end`; null when there is no text before. */
export function startOfPageBefore(
  end: number,
  paginator: Paginator,
  length = SEARCHED_LENGTH,
): number | null {
  // In a very long paragraph, lines are counted from its middle.
  const from = Math.max(paginator.startOfBlock(Math.max(0, end - length)), end - 4 * length);
  const pages = [...pagesBetween(paginator, from, end)];
  if (pages.length < 3 && from > 0) return startOfPageBefore(end, paginator, 2 * length);
  const lines = pages
    .slice(-2)
    .flatMap(({ items }) => items.flatMap((item) => (item.lines.length > 0 ? item.lines : [item.start])));
  return lines.find((place) => paginator.pageFrom(place).end >= end) ?? null;
}
