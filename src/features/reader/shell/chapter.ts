export interface ReaderChapter {
  /** 0 is a chapter like any other; only null means that there is none. */
  n: number;
  heading: string;
}
