import { useEffectEvent, useLayoutEffect } from 'react';
import type { ArchivePlaylist } from '@/core/contract/records/videos';
import type { PlaylistVideos } from '../../archive/archiveQueries';
import { useItemPage } from '../../archive/useItemPage';
import type { FeedPosition } from './feedPositions';

interface RestoreSearch {
  target: FeedPosition | null;
  playlist: ArchivePlaylist | null;
  /** The loaded pages, from `startPage` on. */
  pages: PlaylistVideos;
  startPage: number;
  onFound: (index: number) => void;
  onPage: (page: number) => void;
  onMissed: () => void;
}

/**
 * Finds the video that the user returns to, or that another screen has asked the feed to open, and reports its index. If
 * it is not in the loaded pages, its own page is opened first. Returns the request that is still needed, or null once
 * the video is found.
 */
export function useRestoreSearch({
  target,
  playlist,
  pages,
  startPage,
  onFound,
  onPage,
  onMissed,
}: RestoreSearch) {
  const { items, query } = pages;
  const isPlaylistOpen = target !== null && target.playlistId === playlist?.id;
  const index = isPlaylistOpen ? items.findIndex(({ id }) => id === target.videoId) : -1;
  const isNotLoaded = isPlaylistOpen && index < 0 && query.data !== undefined;
  const lookup = useItemPage(isNotLoaded ? playlist : null, target?.videoId ?? null);
  const page = isNotLoaded ? lookup.data : undefined;

  const showTarget = useEffectEvent(() => {
    if (index >= 0) onFound(index);
    else if (page && page !== startPage) onPage(page);
    else if (page !== undefined) onMissed();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs when the search may have made progress
  useLayoutEffect(showTarget, [target, index, page]);

  if (!target || index >= 0) return null;
  return isNotLoaded ? lookup : query;
}
