import { normalizeTitle } from '@/core/content/contentTitle';
import { buildNowPlayingArtist, NOW_PLAYING_BRAND } from './nowPlayingText';

export const NOW_PLAYING_FALLBACK_TITLE = NOW_PLAYING_BRAND;
/** In UTF-16 code units. */
export const NOW_PLAYING_TITLE_MAX = 60;

export interface NowPlayingMetadata {
  title: string;
  artist: string;
  artwork?: string;
}

export interface NowPlayingInput {
  title?: string;
  artworkUri?: string | null;
  sleepEndsAt?: number | null;
  locale?: string;
}

function cardTitle(title = ''): string {
  const text = normalizeTitle(title.replace(/\s+/g, ' ').trim()) || NOW_PLAYING_FALLBACK_TITLE;
  if (text.length <= NOW_PLAYING_TITLE_MAX) return text;
  const cut = text.slice(0, NOW_PLAYING_TITLE_MAX - 1);
  // The cut may split a surrogate pair, such as an emoji. Remove the half that remains.
  return `${cut.replace(/[\uD800-\uDBFF]$/, '').trimEnd()}…`;
}

export function buildNowPlayingMetadata(input: NowPlayingInput = {}): NowPlayingMetadata {
  const { title, artworkUri, sleepEndsAt, locale } = input;
  return {
    title: cardTitle(title),
    artist: buildNowPlayingArtist(sleepEndsAt, locale),
    ...(artworkUri ? { artwork: artworkUri } : {}),
  };
}

type Card = NowPlayingMetadata | null | undefined;

export function sameNowPlayingMetadata(first: Card, second: Card): boolean {
  if (!first || !second) return first === second;
  return (
    first.title === second.title &&
    first.artist === second.artist &&
    (first.artwork ?? null) === (second.artwork ?? null)
  );
}
