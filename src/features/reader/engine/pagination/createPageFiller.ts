import { isProse } from '../block';
import type { ReaderPage, ReaderPageItem } from '../page';

/** Fills one page after the other from top to bottom. */
export function createPageFiller(pageHeight: number) {
  const newPage = (start: number): ReaderPage => ({ start, end: start, items: [], proseRoom: pageHeight });
  let page = newPage(0);
  let used = 0;
  const pages = [page];

  return {
    isFresh: () => page.items.length === 0,
    room: () => pageHeight - used,
    add(item: ReaderPageItem): void {
      page.items.push(item);
      page.proseRoom -= isProse(item.block) ? item.gap : item.gap + item.height;
      used += item.gap + item.height;
    },
    /** Goes on with the next page, unless nothing is on this one. */
    turnTo(start: number): void {
      if (page.items.length === 0) return;
      page.end = start;
      page = newPage(start);
      pages.push(page);
      used = 0;
    },
    finish(end: number): ReaderPage[] {
      page.end = end;
      return pages;
    },
  };
}
