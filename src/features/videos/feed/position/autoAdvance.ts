import type { ArchiveItem } from '@/core/contract/records/videos';

/** Members videos play with a grant, and free ones from their public file. */
export const canAutoPlay = ({ access, links }: Pick<ArchiveItem, 'access' | 'links'>): boolean =>
  access === 'members' || links.video !== null;

type Playable = Pick<ArchiveItem, 'id' | 'access' | 'links'>;

/** Whether autoplay may open the video for this user. It may still turn out to be damaged. */
export const mayAutoPlay = (item: Pick<ArchiveItem, 'access' | 'links'>, canWatchMembers: boolean): boolean =>
  canAutoPlay(item) && (canWatchMembers || item.access !== 'members');

/**
 * Returns the video that plays when another one has ended: the next in the list that can play. After the last video,
 * the search continues at the first. The result may be the same video again.
 */
export function nextPlayableItemId(
  currentId: number | null | undefined,
  items: readonly Playable[],
  canWatchMembers: boolean,
  failedIds: readonly number[] = [],
): number | null {
  const after = items.findIndex(({ id }) => id === currentId) + 1;
  const candidates = [...items.slice(after), ...items.slice(0, after)];
  return (
    candidates.find((item) => mayAutoPlay(item, canWatchMembers) && !failedIds.includes(item.id))?.id ?? null
  );
}

interface LoadedVideos {
  currentId: number | undefined;
  /** The loaded part of the list. */
  items: readonly Playable[];
  hasMoreBefore: boolean;
  hasMoreAfter: boolean;
  /** Whether the list is too long to load all of it. */
  isLong: boolean;
  canWatchMembers: boolean;
  /** The videos that autoplay has opened since the last one that played, but that could not play. */
  failedIds: readonly number[];
}

/**
 * Returns the ID of the video that autoplay opens next, or which videos have to be loaded first. Null if nothing has
 * played in a whole round.
 */
export function nextInList({
  currentId,
  items,
  hasMoreBefore,
  hasMoreAfter,
  isLong,
  canWatchMembers,
  failedIds,
}: LoadedVideos): number | 'before' | 'after' | 'firstPage' | null {
  if (!hasMoreBefore && !hasMoreAfter)
    return nextPlayableItemId(currentId, items, canWatchMembers, failedIds);
  const later = items.slice(items.findIndex(({ id }) => id === currentId) + 1);
  const next = nextPlayableItemId(null, later, canWatchMembers, failedIds);
  if (next !== null) return next;
  // Autoplay has returned to the videos that it tried first.
  if (later.some(({ id }) => failedIds.includes(id))) return null;
  if (hasMoreAfter) return 'after';
  return isLong ? 'firstPage' : 'before';
}
