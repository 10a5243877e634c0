import type { CSSProperties } from 'react';
import { useImageRetry } from '@/ui/hooks';
import { POSTER_BLUR, type PosterProps } from './posterProps';

/** A plain `<img>` is shown with the first render, and the library's image only with the next one. */
export function Poster({ uri, blurred = false }: PosterProps) {
  const { isBroken, attempt, onError } = useImageRetry(uri);
  if (!uri || isBroken) return null;
  return <img key={attempt} alt="" src={uri} onError={onError} style={blurred ? BACKDROP : IMAGE} />;
}

/** Starts to load the poster before it is rendered. */
export async function prefetchPoster(uri: string): Promise<void> {
  const link = document.createElement('link');
  document.head.append(Object.assign(link, { rel: 'preload', as: 'image', href: uri }));
}

const IMAGE: CSSProperties = {
  position: 'absolute',
  inset: 0,
  width: '100%',
  height: '100%',
  objectFit: 'cover',
  pointerEvents: 'none',
};
// Browsers let a blurred image fade out at its edges, so the edges are outside the visible area.
const BACKDROP: CSSProperties = {
  ...IMAGE,
  inset: -2 * POSTER_BLUR,
  width: `calc(100% + ${4 * POSTER_BLUR}px)`,
  height: `calc(100% + ${4 * POSTER_BLUR}px)`,
  filter: `blur(${POSTER_BLUR}px)`,
};
