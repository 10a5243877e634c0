/** Selected text. Offsets count characters of Unicode; `end` is exclusive. */
export interface ReaderRangeSelection {
  exact: string;
  start: number;
  end: number;
  /** What stands before and after it on the same line, so that the server can find it again. */
  prefix?: string;
  suffix?: string;
  /** Prose has none. */
  blockKind?: 'table';
}
