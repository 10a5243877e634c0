import type { ReaderBlock } from '../block';
import type { ReaderPage } from '../page';
import { createPaginator, type PageCutter, type ReaderPaginationOptions } from './createPaginator';

function cutPages({ pageFrom, length }: PageCutter, from: number, until = length): ReaderPage[] {
  const pages: ReaderPage[] = [];
  for (let place = from; place < until; ) {
    const page = pageFrom(place, until);
    if (page.items.length > 0) pages.push(page);
    place = page.end;
  }
  return pages;
}

/**
 * All pages of a text, at least one. One page starts at `firstInView`, so that the visible page keeps its first
 * character.
 */
export function paginate(cutter: PageCutter, firstInView = 0): ReaderPage[] {
  const pages = [...cutPages(cutter, 0, firstInView), ...cutPages(cutter, firstInView)];
  return pages.length > 0 ? pages : [cutter.pageFrom(0)];
}

export const paginateReaderBlocks = (
  blocks: readonly ReaderBlock[],
  { firstInView, ...options }: ReaderPaginationOptions & { firstInView?: number },
): ReaderPage[] => paginate(createPaginator(blocks, options), firstInView);
