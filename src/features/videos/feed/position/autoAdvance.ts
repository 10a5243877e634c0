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
