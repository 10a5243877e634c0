import type { ReaderPage } from '../page';

const clamp = (value: number, max: number) => Math.min(max, Math.max(0, value));

/** The index of the page that contains the character at `place`. */
export function readerPageAt(pages: ReaderPage[], place: number): number {
  let low = 0;
  let high = pages.length - 1;
  while (low < high) {
    const middle = Math.ceil((low + high) / 2);
    if ((pages[middle]?.start ?? 0) <= place) low = middle;
    else high = middle - 1;
  }
  return low;
}

/** The position of a page in the text, from 0 for the first page to 1 for the last. */
export function pageRatio(index: number, count: number): number {
  return count <= 1 ? 0 : Math.round((clamp(index, count - 1) / (count - 1)) * 10_000) / 10_000;
}

export const pageForRatio = (ratio: number, count: number): number =>
  count <= 1 ? 0 : Math.round(clamp(ratio, 1) * (count - 1));
