import type { ArchivePlaylist } from '@/core/contract/records/videos';
import { wrapIndex } from '../../archive/archiveOrder';
import type { FeedPosition } from './feedPositions';

// Which playlist and which video the feed shows, and which video it still has to find.

type Playlists = readonly Pick<ArchivePlaylist, 'id'>[];

export interface FeedNavigation {
  /** Null for the first playlist. */
  playlistId: number | null;
  itemIndex: number;
  itemId: number | undefined;
  /** Until the user touches the feed, the newest video is always the active one. */
  isUntouched: boolean;
  /** The video that becomes active once it is loaded. */
  restoreTarget: FeedPosition | null;
  /** The video that another screen has asked the feed to open, while its playlist is not in the catalogue yet. */
  pendingIntent: FeedPosition | null;
  /** Whether another screen has asked for the target. Only then is the user told when it cannot be found. */
  isExplicit: boolean;
  isRequestedVideoMissing: boolean;
  /** Where the user was before the playlist changed. After an accidental swipe, they can return there. */
  previousPosition: FeedPosition | null;
}

/** Without a video ID, there is nothing to search for. */
const toRestore = (position: FeedPosition | null) => (position?.videoId == null ? null : position);

export const startNavigation = (intent: FeedPosition | null): FeedNavigation => ({
  playlistId: null,
  itemIndex: 0,
  itemId: undefined,
  isUntouched: intent === null,
  restoreTarget: intent,
  pendingIntent: intent,
  isExplicit: intent !== null,
  isRequestedVideoMissing: false,
  previousPosition: null,
});

export const playlistIndexOf = ({ playlistId }: FeedNavigation, playlists: Playlists): number =>
  Math.max(
    0,
    playlists.findIndex(({ id }) => id === playlistId),
  );

/**
 * Opens the playlist of the requested video once the catalogue contains it. While the catalogue is being refetched, it
 * may still be missing.
 */
export function followIntent(
  navigation: FeedNavigation,
  playlists: Playlists,
  isFetching: boolean,
): FeedNavigation {
  const { pendingIntent } = navigation;
  if (!pendingIntent || playlists.length === 0) return navigation;
  if (playlists.some(({ id }) => id === pendingIntent.playlistId)) {
    const { playlistId } = pendingIntent;
    return { ...navigation, playlistId, restoreTarget: toRestore(pendingIntent), pendingIntent: null };
  }
  return isFetching ? navigation : finishRestore(navigation, false);
}

/**
 * Opens a playlist at the user's last position in it. An index beyond one end continues at the other end. Does nothing
 * if the playlist is already open, unless it has nothing to show.
 */
export function openPlaylist(
  navigation: FeedNavigation,
  playlists: Playlists,
  index: number,
  savedPosition: (playlistId: number) => FeedPosition | null,
): FeedNavigation {
  const at = wrapIndex(index, playlists.length);
  const isShown = !navigation.pendingIntent && !navigation.isRequestedVideoMissing;
  if (isShown && at === playlistIndexOf(navigation, playlists)) return navigation;
  const playlistId = playlists[at]?.id ?? null;
  const recentPosition =
    navigation.previousPosition?.playlistId === playlistId ? navigation.previousPosition : null;
  const restoreTarget = playlistId === null ? null : toRestore(savedPosition(playlistId) ?? recentPosition);
  const from = playlists[playlistIndexOf(navigation, playlists)];
  const previousPosition = from ? { playlistId: from.id, videoId: navigation.itemId ?? null } : null;
  return { ...startNavigation(null), isUntouched: false, playlistId, restoreTarget, previousPosition };
}

export const touch = (navigation: FeedNavigation): FeedNavigation =>
  navigation.isUntouched ? { ...navigation, isUntouched: false } : navigation;

export const showItem = (
  navigation: FeedNavigation,
  itemIndex: number,
  itemId: number | undefined,
): FeedNavigation =>
  navigation.itemIndex === itemIndex && navigation.itemId === itemId
    ? navigation
    : { ...navigation, itemIndex, itemId };

/**
 * Keeps the same video active when the list changes. If that video was removed, the one that took its place becomes
 * active.
 */
export function keepItem(navigation: FeedNavigation, items: readonly { id: number }[]): FeedNavigation {
  if (items.length === 0) return navigation;
  const found = navigation.isUntouched ? 0 : items.findIndex(({ id }) => id === navigation.itemId);
  const index = found >= 0 ? found : Math.min(navigation.itemIndex, items.length - 1);
  return showItem(navigation, index, items[index]?.id);
}

export const finishRestore = (navigation: FeedNavigation, isFound: boolean): FeedNavigation => ({
  ...navigation,
  restoreTarget: null,
  pendingIntent: null,
  isExplicit: false,
  isRequestedVideoMissing: navigation.isRequestedVideoMissing || (!isFound && navigation.isExplicit),
});
