/** Selected text. Offsets count Unicode characters; `end` is exclusive. */
export interface ReaderRangeSelection {
  exact: string;
  start: number;
  end: number;
  /** The text before and after it on the same line, so that the server can find the selection. */
  prefix?: string;
  suffix?: string;
  /** Missing for running text. */
  blockKind?: 'table';
}
