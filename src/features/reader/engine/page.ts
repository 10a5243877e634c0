import type { ReaderBlock, ReaderInlineSpan } from './block';

// In pages and reading positions, a `place` is the index of a character in the whole displayed text. It does not depend
// on page breaks, so a reading position is stored as the place of the page's first character. A block without running
// text counts as one character.

/** A block on a page, or the part of it that is on this page. */
export interface ReaderPageItem {
  block: ReaderBlock;
  /** The index of its first character in the whole text, which also identifies the item. */
  start: number;
  /**
   * The whole running text of the block, and the index in it at which this part starts. A selected sentence may
   * continue on another page.
   */
  whole: readonly ReaderInlineSpan[];
  from: number;
  /** The indexes in the whole text at which its lines start; empty for blocks without running text. */
  lines: readonly number[];
  /** Whether the block starts here. If not, it continues from the previous page, without its marker. */
  begins: boolean;
  /** Whether the block ends here. If not, its last line has the full width. */
  ends: boolean;
  /** The space above it, in points. */
  gap: number;
  /** The height reserved for it. Blocks without running text shrink to this height and scroll. */
  height: number;
}

export interface ReaderPage {
  /** The index of its first character in the whole text. */
  start: number;
  /** The index in the whole text at which the next page starts. */
  end: number;
  items: ReaderPageItem[];
}
