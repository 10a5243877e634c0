import { useEffect, useEffectEvent, useRef } from 'react';
import { archivePageRef } from '@/core/content/pageRef';
import type { ArchiveItem, ArchivePlaylist } from '@/core/contract/records/videos';
import type { EngagementEventQueue } from '@/features/engagement/engagementEventQueue';

interface WatchedVideo {
  playlist: ArchivePlaylist | null;
  /** Whether the playlist already has videos to show. */
  hasItems: boolean;
  item: ArchiveItem | null;
}

/** Reports each playlist and each video that the user opens, and stores the position. */
export function useFeedReports(
  { playlist, hasItems, item }: WatchedVideo,
  events: EngagementEventQueue,
  savePosition: (position: { videoId: number; episodeNumber: number }) => void,
): void {
  /** The playlist that was opened, until it shows its first video. */
  const opened = useRef<number | null>(null);

  const openPlaylist = useEffectEvent(() => {
    opened.current = playlist && hasItems ? playlist.id : null;
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each playlist
  useEffect(openPlaylist, [playlist?.id]);

  const showItem = useEffectEvent(() => {
    const pageRef = item && archivePageRef(item);
    if (!pageRef) return;
    const { id: videoId, episodeNumber } = item;
    if (opened.current !== null) {
      events.push({ pageRef, kind: 'playlist_start', meta: { playlistId: opened.current } });
      opened.current = null;
    }
    events.push({ pageRef, kind: 'view' });
    events.push({ pageRef, kind: 'playlist_episode', meta: { episodeNumber } });
    savePosition({ videoId, episodeNumber });
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each video of a playlist
  useEffect(showItem, [playlist?.id, item?.id]);
}
