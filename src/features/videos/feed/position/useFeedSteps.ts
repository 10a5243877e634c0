import { useEffect, useEffectEvent, useState } from 'react';
import type { ArchiveItem } from '@/core/contract/records/videos';
import { useCurrentUserId, useFlag } from '@/core/services';
import { registerSleepTimerSink } from '@/features/playback/sleepTimer/sleepTimerStore';
import { type ServerQuery, viewOf } from '@/ui/state/serverQuery';
import { useBackgroundRetry } from '@/ui/state/useBackgroundRetry';
import { showToast } from '@/ui/toastStore';
import type { ListEnd } from '../../archive/archiveQueries';
import { mayAutoPlay, nextPlayableItemId } from './autoAdvance';
import { decideStep } from './feedSteps';

const NOTICES = {
  '-1': { end: '已经是本合集第一条', stuck: '上一页暂不可用，请重试' },
  '1': { end: '已经是本合集最后一条', stuck: '下一页暂不可用，请重试' },
};
const AUTOPLAY_WAITS = '下一页暂不可用，恢复后自动继续';

interface FeedPlace {
  playlistId: number | undefined;
  index: number;
  item: ArchiveItem | null;
  items: readonly ArchiveItem[];
  before: ListEnd;
  after: ListEnd;
  query: ServerQuery;
  isStuck: boolean;
  isFocused: boolean;
}

/** A step to a video that is not loaded yet. */
interface PendingStep {
  delta: -1 | 1;
  /** Autoplay skips videos that cannot play, and waits until the next page has loaded. */
  isAutoplay: boolean;
  playlistId?: number;
  itemId?: number;
  /** "stuck": the request has failed, and autoplay waits for a retry. */
  request: 'none' | 'sent' | 'stuck';
}

/** What autoplay has done since the last video that played. */
interface Autoplay {
  /** The video that autoplay has opened. Undefined once the user has opened another one, or has played this one. */
  openedId?: number;
  /** The videos that autoplay has opened, but that could not play. */
  failedIds: readonly number[];
}

/**
 * Goes to the next or previous video: with a button, with a swipe in fullscreen, or because the active video has ended.
 */
export function useFeedSteps(
  { playlistId, index, item, items, before, after, query, isStuck, isFocused }: FeedPlace,
  selectItem: (index: number) => void,
) {
  const [pending, setPending] = useState<PendingStep | null>(null);
  const [autoplay, setAutoplay] = useState<Autoplay>({ failedIds: [] });
  const { openedId, failedIds } = autoplay;
  const leaveToUser = () => setAutoplay({ failedIds });
  if (openedId !== undefined && item && item.id !== openedId) leaveToUser();
  const hasMemberVideos = useFlag('premium_native_playback');
  const canWatchMembers = useCurrentUserId() !== null && hasMemberVideos;
  const { isFetching } = query;
  const count = items.length;

  function targetOf({ delta, isAutoplay }: Pick<PendingStep, 'delta' | 'isAutoplay'>): number {
    if (!isAutoplay) return index + delta;
    const next = items.findIndex((other, at) => at > index && mayAutoPlay(other, canWatchMembers));
    return next < 0 ? count : next;
  }

  function open(target: number, isAutoplay: boolean) {
    selectItem(target);
    if (isAutoplay) setAutoplay((current) => ({ ...current, openedId: items[target]?.id }));
  }

  const continueStep = useEffectEvent(() => {
    // Under another page, such as the comments of the video that has ended, the feed stays where it is.
    if (!pending || !isFocused) return;
    const { delta, isAutoplay, request } = pending;
    // The user has opened another video in the meantime.
    if (pending.playlistId !== playlistId || pending.itemId !== item?.id) {
      setPending(null);
      return;
    }
    const target = targetOf(pending);
    const { hasMore, load } = delta > 0 ? after : before;
    const hasRequested = request !== 'none';
    const step = decideStep({ target, count, hasMore, isFetching, isStuck, hasRequested });
    if (step === 'wait' || (step === 'stuck' && request === 'stuck')) return;
    if (step === 'load') {
      setPending({ ...pending, request: 'sent' });
      load();
    } else if (step === 'stuck' && isAutoplay) {
      setPending({ ...pending, request: 'stuck' });
      showToast(AUTOPLAY_WAITS);
    } else {
      setPending(null);
      if (step === 'move') {
        open(target, isAutoplay);
        return;
      }
      leaveToUser();
      showToast(NOTICES[delta][step]);
    }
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
    isFocused,
  ]);

  const nextPage = { ...query, data: undefined, refetch: after.load };
  useBackgroundRetry(nextPage, pending?.request === 'stuck' && isStuck ? viewOf(nextPage) : null);
  // Nothing may start to play after the sleep timer has ended.
  useEffect(() => registerSleepTimerSink(() => setPending(null)), []);

  function step(delta: -1 | 1, isAutoplay = false) {
    const target = targetOf({ delta, isAutoplay });
    if (target >= 0 && target < count) open(target, isAutoplay);
    else if (pending?.delta !== delta || pending.request === 'stuck')
      setPending({ delta, isAutoplay, playlistId, itemId: item?.id, request: 'none' });
  }

  /** Returns what the player of the active video has to do. */
  function playNext(failed: readonly number[]): 'stop' | 'replay' | 'advanced' {
    setAutoplay({ ...autoplay, failedIds: failed });
    // Only a fully loaded list starts again from the beginning. Otherwise the next page is loaded.
    if (before.hasMore || after.hasMore) {
      step(1, true);
      return 'advanced';
    }
    const nextId = nextPlayableItemId(item?.id, items, canWatchMembers, failed);
    const next = items.findIndex(({ id }) => id === nextId);
    if (next < 0) return 'stop';
    if (nextId === item?.id) return 'replay';
    open(next, true);
    return 'advanced';
  }

  return {
    stepPrevious: () => step(-1),
    stepNext: () => step(1),
    /** Called when the active video has ended. */
    advanceOnEnd: () => playNext([]),
    /** Called when the active video cannot play. One that the user has opened stays, and shows the reason. */
    skipUnplayable() {
      if (item && item.id === openedId) playNext([...failedIds, item.id]);
    },
    /** Called when the user plays the active video. */
    cancelAutoplay() {
      setPending(null);
      leaveToUser();
    },
  };
}
