import {
  flag,
  id,
  listOf,
  name,
  number,
  oneOf,
  optional,
  or,
  orNull,
  type Parsed,
  record,
  text,
  typed,
} from '../parsers';
import type { DomainOperations } from './operationRecords';

const provider = oneOf('youtube', 'bilibili');
export type WatchProvider = Parsed<typeof provider>;

/** Another site where the video can be watched. */
const watchSource = record({ provider, videoId: text, watchUrl: text });
export type ArchiveWatchSource = Parsed<typeof watchSource>;

/** A series of videos. */
const playlist = record({
  id: number,
  nameZh: name,
  nameEn: or(name, ''),
  /** Whether its videos are numbered episodes. */
  isSerial: or(flag, false),
  color: text,
  itemCount: or(number, 0),
});
export type ArchivePlaylist = Parsed<typeof playlist>;

const NO_LINKS = { video: null, script: null, blog: null, wechat: null };

const item = record({
  id: number,
  title: name,
  /** Free videos play a public file. Members-only videos play a stream that requires a playback grant. */
  access: oneOf('free', 'members'),
  /** Outside the archive, videos are identified by this ID, see `youtubeIdOf`. */
  youtubeVideoId: optional(text),
  watchSources: or(listOf(watchSource), []),
  /** The site whose link is shown first. `watchSources` has the links. */
  defaultProvider: orNull(provider),
  links: or(
    record({ video: orNull(text), script: orNull(text), blog: orNull(text), wechat: orNull(text) }),
    NO_LINKS,
  ),
  playlist: record({ id: number, nameZh: or(name, ''), color: text, isSerial: or(flag, false) }),
  /** Counted from 1. With any smaller number, the video is not an episode. */
  episodeNumber: or(number, 0),
  /** ISO 8601. */
  publishedAt: text,
});
export type ArchiveItem = Parsed<typeof item>;

const page = record({
  /** Counted from 1. The first page has the newest videos. */
  page: number,
  pageSize: or(number, 0),
  totalPages: number,
  totalItems: or(number, 0),
  items: listOf(item),
  /** All series of the archive, not only those on this page. */
  playlists: or(listOf(playlist), []),
  /** Set when the server could only return older data. */
  stale: optional(flag),
  /** The site whose link is shown next, after that of the video's `defaultProvider`. */
  preferredProvider: orNull(provider),
});
export type ArchivePage = Parsed<typeof page>;

/** Allows the user to stream one members-only video for some minutes. */
const playbackGrant = record({
  grantId: id,
  videoId: text,
  playback: record({ url: text }),
  captionLanguages: or(listOf(text), []),
  /** ISO 8601, like `renewAfter`. */
  expiresAt: text,
  renewAfter: or(text, ''),
});
export type PlaybackGrant = Parsed<typeof playbackGrant>;

/** How far the user has watched a video. */
const videoProgress = record({
  /** The ID of the item in the archive. */
  videoId: number,
  positionSec: number,
  /** 0 when unknown. */
  durationSec: number,
  completed: flag,
  /** ISO 8601. */
  updatedAt: text,
});
export type VideoProgressRecord = Parsed<typeof videoProgress>;

interface ArchiveQuery {
  page?: number;
  pageSize?: number;
  playlistId?: number;
  q?: string;
}

export const videoOperations = {
  listPublicVideos: { query: typed<ArchiveQuery>(), response: page },
  createNativePlaybackGrant: { body: typed<{ videoId: string }>(), response: playbackGrant },
  // WebVTT
  getPublicVideoCaptions: { response: text },
  getPremiumVideoCaptions: { response: text },

  upsertVideoProgress: { body: typed<Omit<VideoProgressRecord, 'videoId'>>(), response: videoProgress },
  getVideoProgressBatch: {
    /** IDs, separated by commas. */
    query: typed<{ videoIds: string }>(),
    response: record({ items: listOf(videoProgress) }),
  },
} satisfies DomainOperations;
