import type { ReaderBlock, ReaderInlineSpan } from './block';

// A place is where a character stands in the text as it is shown. It stays the same however the text is cut into
// pages, so whoever remembers where somebody reads remembers the place of the page's first character.

/** A block on a page, or as much of it as the page holds. */
export interface ReaderPageItem {
  block: ReaderBlock;
  /** The place of its first character; no other item of the text has the same. */
  start: number;
  /**
   * All of the running text that the block is a part of, and where the part begins in it: sentences go on
   * over pages.
   */
  whole: readonly ReaderInlineSpan[];
  from: number;
  /** The places at which its lines begin; none for what is no running text. */
  lines: readonly number[];
  /** Whether the block begins here. If not, it goes on from the page before, without its marker. */
  begins: boolean;
  /** Whether the block ends here. If not, its last line is a full one. */
  ends: boolean;
  /** The space above it, in points. */
  gap: number;
  /** The height that is kept free for it. What is no running text shrinks to it, and scrolls. */
  height: number;
}

export interface ReaderPage {
  /** The place of its first character. */
  start: number;
  /** The place where the next page begins. */
  end: number;
  items: ReaderPageItem[];
}
