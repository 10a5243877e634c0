/** How far the user has read. */
export interface ReadingPosition {
  /** From 0 to 1, as displayed. */
  ratio: number;
  /** The index of the page's first character in the whole text. Without it, `ratio` decides the page. */
  place?: number;
  /** The first words of that page. They are used to find the page again if the text has changed. */
  words?: string;
}

/** The number of a page, starting with 1, and that of the last page. */
export interface PageNumber {
  page: number;
  count: number;
}

/**
 * Stored on the device for each text. A book has one record for each chapter, and one for the chapter that was read
 * last.
 */
export interface ReaderProgressRecord extends ReadingPosition {
  chapter: number | null;
  /** ISO 8601. */
  updatedAt: string;
}
