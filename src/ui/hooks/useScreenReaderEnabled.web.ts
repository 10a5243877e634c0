/** Browsers do not tell a page whether a screen reader is on. */
export const useScreenReaderEnabled = (): boolean => false;
