export interface PosterProps {
  uri: string | null;
  /** As a backdrop. */
  blurred?: boolean;
}

export const POSTER_BLUR = 24;
