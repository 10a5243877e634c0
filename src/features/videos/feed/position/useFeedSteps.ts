import { useEffect, useEffectEvent, useState } from 'react';
import type { ArchiveItem } from '@/core/contract/records/videos';
import { showToast } from '@/ui/toastStore';
import type { ListEnd } from '../../archive/archiveQueries';
import { canAutoPlay } from './autoAdvance';
import { decideStep } from './feedSteps';

const NOTICES = {
  '-1': { end: '已经是本合集第一条', stuck: '上一页暂不可用，请重试' },
  '1': { end: '已经是本合集最后一条', stuck: '下一页暂不可用，请重试' },
};

interface FeedPlace {
  playlistId: number | undefined;
  index: number;
  item: ArchiveItem | null;
  items: readonly ArchiveItem[];
  before: ListEnd;
  after: ListEnd;
  isFetching: boolean;
  isStuck: boolean;
}

/** A step to a video that is not loaded yet. */
interface PendingStep {
  delta: -1 | 1;
  /** Skips videos that cannot play in the app. */
  isAdvance: boolean;
  playlistId?: number;
  itemId?: number;
  hasRequested: boolean;
}

/**
 * Goes to the next or previous video: with a button, with a swipe in fullscreen, or because the active video has ended.
 */
export function useFeedSteps(
  { playlistId, index, item, items, before, after, isFetching, isStuck }: FeedPlace,
  selectItem: (index: number) => void,
) {
  const [pending, setPending] = useState<PendingStep | null>(null);
  const count = items.length;

  function targetOf({ delta, isAdvance }: Pick<PendingStep, 'delta' | 'isAdvance'>): number {
    if (!isAdvance) return index + delta;
    const next = items.findIndex((other, at) => at > index && canAutoPlay(other));
    return next < 0 ? count : next;
  }

  const continueStep = useEffectEvent(() => {
    if (!pending) return;
    const { delta, hasRequested } = pending;
    // The user has opened another video in the meantime.
    if (pending.playlistId !== playlistId || pending.itemId !== item?.id) {
      setPending(null);
      return;
    }
    const target = targetOf(pending);
    const end = delta > 0 ? after : before;
    const step = decideStep({ target, count, hasMore: end.hasMore, isFetching, isStuck, hasRequested });
    if (step === 'wait') return;
    setPending(step === 'load' ? { ...pending, hasRequested: true } : null);
    if (step === 'load') end.load();
    else if (step === 'move') selectItem(target);
    else showToast(NOTICES[delta][step]);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs when anything changes that the step waits for
  useEffect(continueStep, [
    pending,
    playlistId,
    item?.id,
    count,
    before.hasMore,
    after.hasMore,
    isFetching,
    isStuck,
  ]);

  function step(delta: -1 | 1, isAdvance = false) {
    const target = targetOf({ delta, isAdvance });
    if (target >= 0 && target < count) selectItem(target);
    else if (pending?.delta !== delta)
      setPending({ delta, isAdvance, playlistId, itemId: item?.id, hasRequested: false });
  }
  return { stepPrevious: () => step(-1), stepNext: () => step(1), advance: () => step(1, true) };
}
