import type { ReaderBlock } from '../block';
import type { ReaderPage } from '../page';
import { createPaginator, type Paginator, type ReaderPaginationOptions } from './createPaginator';

function createPages({ pageFrom, length }: Paginator, from: number, until = length): ReaderPage[] {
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
export function paginate(paginator: Paginator, firstInView = 0): ReaderPage[] {
  const pages = [...createPages(paginator, 0, firstInView), ...createPages(paginator, firstInView)];
  return pages.length > 0 ? pages : [paginator.pageFrom(0)];
}

export const paginateReaderBlocks = (
  blocks: readonly ReaderBlock[],
  { firstInView, ...options }: ReaderPaginationOptions & { firstInView?: number },
): ReaderPage[] => paginate(createPaginator(blocks, options), firstInView);
