import { flag, id, listOf, name, number, optional, or, orNull, type Parsed, record, text } from '../parsers';
import type { DomainOperations } from './operationRecords';

/** The user's settings for the music, stored in the account. */
export const zenPreferences = record({
  enabled: or(flag, true),
  /** From 0 to 1. */
  volume: or(number, 1),
  skippedTrackIds: or(listOf(id), []),
  /** The track that the user has started last. */
  lastTrackId: orNull(id),
});
export type ZenPreferences = Parsed<typeof zenPreferences>;

const track = record({
  id,
  title: optional(name),
  /** The title, split into the lines in which it should be shown. */
  titleLines: optional(listOf(text)),
  /** Empty when the track cannot be played. */
  audioUrl: or(text, ''),
  coverUrl: optional(text),
  durationSec: optional(number),
  episode: optional(number),
  youtubeVideoId: optional(text),
  youtubeUrl: optional(text),
  youtubeWatchUrl: optional(text),
});
export type ZenManifestTrack = Parsed<typeof track>;

/** The published list of tracks, newest first. */
const playlist = record({
  brand: optional(record({ nameZh: optional(name), slogan: optional(text) })),
  trackCount: or(number, 0),
  tracks: or(listOf(track), []),
});
export type ZenPlaylistManifest = Parsed<typeof playlist>;

/** A small record that shows whether the playlist has changed. */
const playlistStatus = record({ trackCount: optional(number), latestTrackId: optional(id) });
export type ZenPlaylistStatus = Parsed<typeof playlistStatus>;

export const zenOperations = {
  getZenMusicPlaylist: { response: playlist },
  getZenMusicPlaylistStatus: { response: playlistStatus },
} satisfies DomainOperations;
