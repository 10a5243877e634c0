export interface PosterProps {
  uri: string | null;
  /** For use as a background. */
  blurred?: boolean;
}

export const POSTER_BLUR = 24;
