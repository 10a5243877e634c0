/** How far somebody has read. */
export interface ReadingPosition {
  /** From 0 to 1, as it is shown. */
  ratio: number;
  /** The place of the first character in view. Without it, the ratio tells the page. */
  place?: number;
  /** How that page began. The text may have changed since, and then they tell the place. */
  words?: string;
}

/** Kept on the device for each text, and once more for the chapter of a book that was read last. */
export interface ReaderProgressRecord extends ReadingPosition {
  chapter: number | null;
  /** ISO 8601. */
  updatedAt: string;
}
