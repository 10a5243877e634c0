import type { ReaderPage } from '../page';
import { wordsAt } from '../progress/findPlace';
import type { PageNumber, ReadingPosition } from '../progress/readingPosition';
import { runSteps, type Work } from '../runInParts';
import {
  createPaginator,
  type Paginator,
  type PlacedText,
  type ReaderPaginationOptions,
} from './createPaginator';
import { findPageStarts } from './findPageStarts';
import { firstUnmeasuredLine, NO_LINES } from './measuredLines';
import { pageForRatio, pageRatio } from './pagePlaces';
import { startOfPageBefore } from './startOfPageBefore';

function pageAfter({ end }: ReaderPage, { pageFrom, length }: Paginator): ReaderPage | null {
  const next = end < length ? pageFrom(end) : null;
  return next?.items.length ? next : null;
}

/** The visible page of a text, and the number of pages around it. */
export interface VisiblePage {
  text: PlacedText;
  options: ReaderPaginationOptions;
  paginator: Paginator;
  /** The visible page, and the one after it. */
  page: ReaderPage;
  next: ReaderPage | null;
  /** The places at which the pages before the visible one start. Until they are counted, only those that were shown. */
  before: readonly number[];
  /** The same for the pages after it. They are correct from `afterFrom` on; the others may have changed. */
  after: readonly number[];
  afterFrom: number;
  isCounted: boolean;
  /** Counts the pages while the page is already visible. */
  counting: Work<PageCount> | null;
}

/** The places at which the pages before and after one page start. */
type PageCount = Pick<VisiblePage, 'before' | 'after'>;

function* countPages({ paginator, page, before, after, afterFrom, isCounted }: VisiblePage): Work<PageCount> {
  return {
    before: isCounted ? before : yield* findPageStarts(paginator, 0, page.start),
    after: yield* findPageStarts(paginator, page.end, paginator.length, after, afterFrom),
  };
}

/** A text with more pages is counted after the page is visible. */
const PAGES_COUNTED_AT_ONCE = 100;
/** After a change, the following pages are often the same again soon. */
const PAGES_COUNTED_AGAIN = 20;

/** Counts the pages again after a change. */
function count(view: VisiblePage): VisiblePage {
  // The first count goes on while pages are turned.
  if (view.counting && !view.isCounted) return view;
  const counting = countPages(view);
  const counted = runSteps(counting, view.isCounted ? PAGES_COUNTED_AGAIN : PAGES_COUNTED_AT_ONCE);
  return counted ? withCount(view, counted.result) : { ...view, counting };
}

const withCount = (view: VisiblePage, { before, after }: PageCount): VisiblePage => ({
  ...view,
  before,
  after,
  afterFrom: 0,
  isCounted: true,
  counting: null,
});

/** The first count has started at another page if pages were turned since. */
function withFirstCount(view: VisiblePage, { before, after }: PageCount): VisiblePage {
  const { page, options } = view;
  const firstShown = view.before[0] ?? page.start;
  return count({
    ...withCount(view, {
      before: [...before.filter((start) => start < firstShown), ...view.before],
      after: after.filter((start) => start > page.start),
    }),
    afterFrom: options.measured?.changedUntil ?? 0,
  });
}

const show = (page: ReaderPage, others: Omit<VisiblePage, 'page' | 'next'>): VisiblePage =>
  count({ ...others, page, next: pageAfter(page, others.paginator) });

/** The page that starts at `place`. Past the end of the text, the last page. */
function pageAt(place: number, paginator: Paginator): ReaderPage {
  const page = paginator.pageFrom(place);
  if (page.items.length > 0 || place === 0) return page;
  return paginator.pageFrom(startOfPageBefore(paginator.length, paginator) ?? 0);
}

export function openText(place: number, text: PlacedText, options: ReaderPaginationOptions): VisiblePage {
  const paginator = createPaginator(text, options);
  return show(pageAt(place, paginator), {
    text,
    options,
    paginator,
    before: [],
    after: [],
    afterFrom: 0,
    isCounted: false,
    counting: null,
  });
}

/** Shows the page at another place of the same text. */
export function jumpTo(place: number, view: VisiblePage): VisiblePage {
  if (!view.isCounted) return openText(place, view.text, view.options);
  const { page, before, after, afterFrom, paginator } = view;
  const target = pageAt(place, paginator);
  const starts = [...before, page.start, ...after];
  return show(target, {
    ...view,
    before: starts.filter((start) => start < target.start),
    after: starts.filter((start) => start > target.start),
    // The page before the visible one may be short, and would be full when the text is read from the new place.
    afterFrom: Math.max(afterFrom, page.start),
  });
}

export function turnForward(view: VisiblePage): VisiblePage | null {
  const { page, next, before, after } = view;
  return next && show(next, { ...view, before: [...before, page.start], after: after.slice(1) });
}

export function turnBack(view: VisiblePage): VisiblePage | null {
  const { page, next, before, after, afterFrom, paginator } = view;
  const last = paginator.pageFrom(before.at(-1) ?? page.start);
  // The page before the one at which the text was opened is short. Then show one that is full.
  const start = last.end === page.start ? last.start : startOfPageBefore(page.start, paginator);
  if (start === null) return null;
  const isAfterCorrect = after[0] === next?.start;
  return show(paginator.pageFrom(start), {
    ...view,
    before: before.filter((place) => place < start),
    after: [page.start, ...after],
    afterFrom: isAfterCorrect ? afterFrom : Math.max(afterFrom, page.end),
  });
}

export function withMeasuredLines(view: VisiblePage, options: ReaderPaginationOptions): VisiblePage {
  const { measured = NO_LINES } = options;
  const paginator = createPaginator(view.text, options);
  // A page does not change any more once all of its lines are measured.
  const isSettled = firstUnmeasuredLine(view.page, view.options.measured ?? NO_LINES) === null;
  const page = isSettled ? view.page : paginator.pageFrom(view.page.start);
  const afterFrom = Math.max(view.afterFrom, measured.changedUntil);
  return show(page, { ...view, options, paginator, afterFrom });
}

export const pageNumberOf = ({ before, after, isCounted }: VisiblePage): PageNumber | null =>
  isCounted ? { page: before.length + 1, count: before.length + 1 + after.length } : null;

export function positionOf(view: VisiblePage): ReadingPosition {
  const { text, page, next, paginator } = view;
  const pageNumber = pageNumberOf(view);
  const isLast = next === null && page.start > 0;
  const ratio = pageNumber
    ? pageRatio(pageNumber.page - 1, pageNumber.count)
    : page.start / Math.max(1, paginator.length);
  return { ratio: isLast ? 1 : ratio, place: page.start, words: wordsAt(page.start, text) };
}

/** The offset in the text at which the page at `ratio` starts. */
export function placeOfRatio(
  ratio: number,
  { page, before, after, isCounted, paginator }: VisiblePage,
): number {
  const starts = [...before, page.start, ...after];
  const place = isCounted
    ? starts[pageForRatio(ratio, starts.length)]
    : startOfPageBefore(Math.round(ratio * paginator.length), paginator);
  return place ?? 0;
}

/** Adds the result of `counting` when that has run to its end. */
export const withPageCount = (view: VisiblePage, result: PageCount): VisiblePage =>
  view.isCounted ? withCount(view, result) : withFirstCount(view, result);
