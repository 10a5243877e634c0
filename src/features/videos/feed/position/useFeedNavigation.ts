import { useEffect, useState } from 'react';
import type { ArchiveItem, ArchivePlaylist } from '@/core/contract/records/videos';
import { isAllFeed } from '../../archive/archiveOrder';
import {
  finishRestore,
  followIntent,
  keepItem,
  openPlaylist,
  playlistIndexOf,
  showItem,
  startNavigation,
  touch,
} from './feedNavigation';
import { type FeedPosition, feedPositions } from './feedPositions';

/** The user's position in the feed. `intent` is the video to open first. Later values of it are ignored. */
export function useFeedNavigation(
  playlists: readonly ArchivePlaylist[],
  intent: FeedPosition | null,
  isFetchingPlaylists: boolean,
) {
  useEffect(() => {
    feedPositions.loadPlaylistPositions();
  }, []);

  const [state, setState] = useState(() => startNavigation(intent));
  const navigation = followIntent(state, playlists, isFetchingPlaylists);
  if (navigation !== state) setState(navigation);

  const playlistIndex = playlistIndexOf(navigation, playlists);
  return {
    playlistIndex,
    isUntouched: navigation.isUntouched,
    restoreTarget: navigation.restoreTarget,
    isRequestedVideoMissing: navigation.isRequestedVideoMissing,
    goToPlaylistIndex: (index: number) =>
      setState(openPlaylist(navigation, playlists, index, feedPositions.get)),
    /** The user has touched the feed. From now on, a newer video does not replace the active one. */
    touch: () => setState(touch),
    /**
     * Ignored if another playlist was opened after this render. The previous list may still report its position then.
     */
    setItemIndex: (index: number, itemId?: number) =>
      setState((current) =>
        current.playlistId === navigation.playlistId ? showItem(touch(current), index, itemId) : current,
      ),
    /**
     * Returns the index of the active video in the list. Called during the render, so that list and index change
     * together.
     */
    keepItemIn(items: readonly ArchiveItem[]): number {
      const next = keepItem(navigation, items);
      if (next !== navigation) setState(next);
      return next.itemIndex;
    },
    /** Stores the user's position. The playlist of all videos has none: it starts with the newest video each time. */
    savePosition({ videoId, episodeNumber }: { videoId: number; episodeNumber: number }): void {
      const playlist = playlists[playlistIndex];
      if (!playlist || isAllFeed(playlist)) return;
      feedPositions.savePlaylistPosition({
        playlistId: playlist.id,
        videoId,
        ...(episodeNumber > 0 && { episodeNumber }),
      });
    },
    finishRestore: (isFound = true) => setState((current) => finishRestore(current, isFound)),
  };
}
