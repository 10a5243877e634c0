/** A browser tells no page whether somebody listens to it. */
export const useScreenReaderEnabled = (): boolean => false;
