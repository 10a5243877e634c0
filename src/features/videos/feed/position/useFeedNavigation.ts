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
  const goToPlaylistIndex = (index: number) =>
    setState(openPlaylist(navigation, playlists, index, feedPositions.get));

  return {
    playlistIndex,
    isUntouched: navigation.isUntouched,
    restoreTarget: navigation.restoreTarget,
    /** The item that was asked for is not there. */
    restoreMissed: navigation.restoreMissed,
    goToPlaylistIndex,
    goToPlaylistDelta: (delta: number) => goToPlaylistIndex(playlistIndex + delta),
    /** The viewer has touched something: from now on the item in front stays there. */
    touch: () => setState(touch),
    /** Of the playlist that was open when this was drawn. Its list may still report when another one has come. */
    setItemIndex: (index: number, itemId?: number) =>
      setState((current) =>
        current.playlistId === navigation.playlistId ? showItem(touch(current), index, itemId) : current,
      ),
    /** Returns where the item in front stands among these. Asked while drawing, so that both change together. */
    keepItemIn(items: readonly ArchiveItem[]): number {
      const kept = keepItem(navigation, items);
      if (kept !== navigation) setState(kept);
      return kept.itemIndex;
    },
    /** Keeps the viewer's place in the playlist. The feed of everything begins anew with each start. */
    remember({ videoId, episodeNumber }: { videoId: number; episodeNumber: number }): void {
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
