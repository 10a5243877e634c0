import type { PageRef } from '@/core/content/pageRef';
import type { WatchSource } from '@/core/contract/videoLinks';

// The records of the video archive, as the server answers them.

export type WatchProvider = 'youtube' | 'bilibili';

/** Another place where a recording can be watched. */
export interface ArchiveWatchSource extends WatchSource {
  provider: WatchProvider;
}

/** A series of recordings. */
export interface ArchivePlaylist {
  id: number;
  nameZh: string;
  nameEn: string;
  /** Whether its items are numbered episodes. */
  isSerial: boolean;
  color: string;
  itemCount: number;
}

export interface ArchiveItem {
  id: number;
  title: string;
  /** Free items play their public file, members items a stream that a playback grant opens. */
  access: 'free' | 'members';
  /** See `youtubeIdOf`: by this id everything outside of the archive knows the recording. */
  youtubeVideoId?: string;
  watchSources: ArchiveWatchSource[];
  /** The provider whose watch link comes first. */
  defaultProvider: WatchProvider | null;
  links: Record<'video' | 'script' | 'blog' | 'wechat', string | null>;
  playlist: Pick<ArchivePlaylist, 'id' | 'nameZh' | 'color' | 'isSerial'>;
  /** Counted from 1; anything less means that the item is no episode. */
  episodeNumber: number;
  /** ISO 8601. */
  publishedAt: string;
}

export interface ArchivePage {
  /** Counted from 1, newest first. */
  page: number;
  pageSize: number;
  totalPages: number;
  totalItems: number;
  items: ArchiveItem[];
  /** Every series of the whole archive. */
  playlists: ArchivePlaylist[];
  /** Set when the server itself answers from an older copy. */
  stale?: boolean;
  /** The provider whose watch links come next after an item's own default. */
  preferredProvider?: WatchProvider | null;
}

export interface EngagementEvent {
  pageRef: PageRef;
  kind: 'view' | 'like' | 'playlist_start' | 'playlist_episode';
  meta?: Record<string, number>;
}

export interface EngagementStats {
  items: { commentCount: number }[];
}
