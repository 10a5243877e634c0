import { useEffect, useState } from 'react';
import type { ArchiveItem, ArchivePlaylist } from '../archive/archive';
import { isAllFeed } from '../archive/archiveOrder';
import {
  finishRestore,
  followIntent,
  keepItem,
  openPlaylist,
  playlistIndexOf,
  showItem,
  startNavigation,
} from './feedNavigation';
import { type FeedPosition, feedPositions } from './feedPositions';

/** Where the viewer is in the feed. `intent` counts at the first call only. */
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
  const goToPlaylistIndex = (index: number) => setState(openPlaylist(playlists, index, feedPositions.get));

  return {
    playlistIndex,
    itemIndex: navigation.itemIndex,
    itemId: navigation.itemId,
    restoreTarget: navigation.restoreTarget,
    /** The item that was asked for is not there. */
    restoreMissed: navigation.restoreMissed,
    goToPlaylistIndex,
    goToPlaylistDelta: (delta: number) => goToPlaylistIndex(playlistIndex + delta),
    setItemIndex: (index: number, itemId?: number) => setState((current) => showItem(current, index, itemId)),
    /** Returns where the item in front stands among these. */
    reconcileItems(items: readonly ArchiveItem[]): number {
      setState((current) => keepItem(current, items));
      return keepItem(navigation, items).itemIndex;
    },
    /** Keeps the viewer's place in the playlist. The feed of everything always begins anew. */
    remember({ videoId, episodeNumber }: { videoId: number; episodeNumber: number }): void {
      const playlist = playlists[playlistIndex];
      if (!playlist || isAllFeed(playlist)) return;
      const { id: playlistId, itemCount } = playlist;
      feedPositions.savePlaylistPosition({
        playlistId,
        videoId,
        ...(episodeNumber > 0 && { episodeNumber }),
        ...(itemCount > 0 && { itemCount }),
      });
    },
    finishRestore: (isFound = true) => setState((current) => finishRestore(current, isFound)),
  };
}
