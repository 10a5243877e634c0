import type { ReaderBlock } from '../block';
import type { ReaderPage } from '../page';
import {
  createPaginator,
  type Paginator,
  placeBlocks,
  type ReaderPaginationOptions,
} from './createPaginator';

/** The pages between two places. They are created one by one, so that a long text can be paginated in parts. */
export function* pagesBetween(
  { pageFrom }: Pick<Paginator, 'pageFrom'>,
  from: number,
  until: number,
): Generator<ReaderPage, void> {
  for (let place = from; place < until; ) {
    const page = pageFrom(place, until);
    if (page.items.length > 0) yield page;
    place = page.end;
  }
}

/**
 * All pages of a text, at least one. One page starts at `firstInView`, so that the visible page keeps its first
 * character.
 */
export function paginateReaderBlocks(
  blocks: readonly ReaderBlock[],
  { firstInView = 0, ...options }: ReaderPaginationOptions & { firstInView?: number },
): ReaderPage[] {
  const paginator = createPaginator(placeBlocks(blocks), options);
  const pages = [
    ...pagesBetween(paginator, 0, firstInView),
    ...pagesBetween(paginator, firstInView, paginator.length),
  ];
  return pages.length > 0 ? pages : [paginator.pageFrom(0)];
}
