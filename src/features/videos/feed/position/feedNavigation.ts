import type { ArchivePlaylist } from '@/core/contract/records/videos';
import { wrapIndex } from '../../archive/archiveOrder';
import type { FeedPosition } from './feedPositions';

// Which playlist and which of its items the feed shows, and which item it still has to find.

type Playlists = readonly Pick<ArchivePlaylist, 'id'>[];

export interface FeedNavigation {
  /** Null for the first of the list, whichever that is. */
  playlistId: number | null;
  itemIndex: number;
  itemId: number | undefined;
  /** Until the viewer has touched anything, the newest item is in front, whichever that is. */
  isUntouched: boolean;
  /** The item to bring to the front once it is loaded. */
  restoreTarget: FeedPosition | null;
  /** Where an intent leads that waits for the catalogue to list its playlist. */
  pendingIntent: FeedPosition | null;
  /** Whether the target comes from an intent. Only that is missed when it cannot be found. */
  isExplicit: boolean;
  restoreMissed: boolean;
  /** Where the viewer was before. A thumb that slips sideways comes back to it. */
  left: FeedPosition | null;
}

/** A position that names no item leaves nothing to look for. */
const toRestore = (position: FeedPosition | null) => (position?.videoId == null ? null : position);

export const startNavigation = (intent: FeedPosition | null): FeedNavigation => ({
  playlistId: null,
  itemIndex: 0,
  itemId: undefined,
  isUntouched: intent === null,
  restoreTarget: intent,
  pendingIntent: intent,
  isExplicit: intent !== null,
  restoreMissed: false,
  left: null,
});

export const playlistIndexOf = ({ playlistId }: FeedNavigation, playlists: Playlists): number =>
  Math.max(
    0,
    playlists.findIndex(({ id }) => id === playlistId),
  );

/** Follows the intent once the catalogue lists its playlist. A list that is being renewed may not know it yet. */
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
 * Opens a playlist, counted around the list, where the viewer has last been in it. The one that is open stays as it is,
 * unless it has nothing to show.
 */
export function openPlaylist(
  navigation: FeedNavigation,
  playlists: Playlists,
  index: number,
  remembered: (playlistId: number) => FeedPosition | null,
): FeedNavigation {
  const at = wrapIndex(index, playlists.length);
  const isShown = !navigation.pendingIntent && !navigation.restoreMissed;
  if (isShown && at === playlistIndexOf(navigation, playlists)) return navigation;
  const playlistId = playlists[at]?.id ?? null;
  const known = navigation.left?.playlistId === playlistId ? navigation.left : null;
  const restoreTarget = playlistId === null ? null : toRestore(remembered(playlistId) ?? known);
  const from = playlists[playlistIndexOf(navigation, playlists)];
  const left = from ? { playlistId: from.id, videoId: navigation.itemId ?? null } : null;
  return { ...startNavigation(null), isUntouched: false, playlistId, restoreTarget, left };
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

/** Keeps the item in front when others come or go around it; when it is gone itself, whatever took its place. */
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
  restoreMissed: navigation.restoreMissed || (!isFound && navigation.isExplicit),
});
