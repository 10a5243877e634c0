import type { ReaderBlock, ReaderInlineSpan } from './block';

// A place is the offset of a character in the displayed text. It does not depend on page breaks, so a reading position
// is stored as the place of the page's first character. A block without running text counts as one character.

/** A block on a page, or the part of it that is on this page. */
export interface ReaderPageItem {
  block: ReaderBlock;
  /** The place of its first character. No other item of the text has the same. */
  start: number;
  /**
   * The whole running text of the block, and the index in it at which this part starts. A selected sentence may
   * continue on another page.
   */
  whole: readonly ReaderInlineSpan[];
  from: number;
  /** The places where its lines start; empty for blocks without running text. */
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
  /** The place of its first character. */
  start: number;
  /** The place where the next page starts. */
  end: number;
  items: ReaderPageItem[];
}
