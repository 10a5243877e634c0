export interface ReaderChapter {
  /** 0 is a valid chapter. Only null means that there is none. */
  n: number;
  heading: string;
}
