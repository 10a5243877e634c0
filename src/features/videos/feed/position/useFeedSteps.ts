import { useEffect, useEffectEvent, useState } from 'react';
import type { ArchiveItem, ArchivePlaylist } from '@/core/contract/records/videos';
import { useCurrentUserId, useFlag } from '@/core/services';
import { registerSleepTimerSink } from '@/features/playback/sleepTimer/sleepTimerStore';
import { type ServerQuery, viewOf } from '@/ui/state/serverQuery';
import { useBackgroundRetry } from '@/ui/state/useBackgroundRetry';
import { showToast, toastStore } from '@/ui/toastStore';
import { type FeedOrder, isAllFeed, PAGE_SIZE } from '../../archive/archiveOrder';
import type { ListEnd } from '../../archive/archiveQueries';
import { type FirstPage, useFirstPage } from '../../archive/useFirstPage';
import { nextInList, nextPlayableItemId } from './autoAdvance';
import { decideStep } from './feedSteps';

const NOTICES = {
  '-1': { end: '已经是本合集第一条', stuck: '上一页暂不可用，请重试' },
  '1': { end: '已经是本合集最后一条', stuck: '下一页暂不可用，请重试' },
};
const AUTOPLAY_WAITS = '下一页暂不可用，恢复后自动继续';

/** Autoplay does not load all of a longer playlist to start again from its first video. */
const LONG_PLAYLIST = 5 * PAGE_SIZE;

interface FeedPlace {
  playlist: ArchivePlaylist | null;
  order: FeedOrder;
  index: number;
  item: ArchiveItem | null;
  items: readonly ArchiveItem[];
  before: ListEnd;
  after: ListEnd;
  query: ServerQuery;
  isFocused: boolean;
  selectItem: (index: number) => void;
  /** Shows the playlist from this page on, and opens the video at `index`. */
  openPage: (page: FirstPage, index: number) => void;
}

interface Step {
  delta: -1 | 1;
  /** Autoplay skips videos that cannot play, waits until the next page has loaded, and continues after the last video. */
  isAutoplay: boolean;
}

/** A step to a video that is not loaded yet. */
interface PendingStep extends Step {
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
export function useFeedSteps({
  playlist,
  order,
  index,
  item,
  items,
  before,
  after,
  query,
  isFocused,
  selectItem,
  openPage,
}: FeedPlace) {
  const [pending, setPending] = useState<PendingStep | null>(null);
  const [autoplay, setAutoplay] = useState<Autoplay>({ failedIds: [] });
  const { openedId, failedIds } = autoplay;
  const leaveToUser = () => setAutoplay({ failedIds });
  if (openedId !== undefined && item && item.id !== openedId) leaveToUser();
  const hasMemberVideos = useFlag('premium_native_playback');
  const canWatchMembers = useCurrentUserId() !== null && hasMemberVideos;

  /** The index of the next video, or the videos to load first. Null when there are no more. */
  function targetOf({ delta, isAutoplay }: Step, failed = failedIds) {
    if (!isAutoplay) {
      if (items[index + delta]) return index + delta;
      if (delta > 0) return after.hasMore ? 'after' : null;
      return before.hasMore ? 'before' : null;
    }
    const next = nextInList({
      currentId: item?.id,
      items,
      hasMoreBefore: before.hasMore,
      hasMoreAfter: after.hasMore,
      isLong: isAllFeed(playlist) || (playlist?.itemCount ?? 0) > LONG_PLAYLIST,
      canWatchMembers,
      failedIds: failed,
    });
    return typeof next === 'number' ? items.findIndex(({ id }) => id === next) : next;
  }

  const [playlistId, itemId] = [playlist?.id, item?.id];
  const isSamePlace = pending !== null && pending.playlistId === playlistId && pending.itemId === itemId;
  const target = isSamePlace ? targetOf(pending) : null;
  const firstPage = useFirstPage(target === 'firstPage' ? playlist : null, order);
  const missing: ServerQuery =
    target === 'firstPage'
      ? firstPage
      : { ...query, data: undefined, refetch: (target === 'before' ? before : after).load };
  const { isFetching } = missing;
  const isStuck = missing.isPaused || Boolean(missing.error);

  function open(next: number, isAutoplay: boolean) {
    selectItem(next);
    if (isAutoplay) setAutoplay((current) => ({ ...current, openedId: items[next]?.id }));
  }

  function openFirstPage(page: FirstPage) {
    const playableId = nextPlayableItemId(null, page.items, canWatchMembers, failedIds);
    // If none of them can play, the first one is skipped like any other, and the next page is loaded.
    const next = Math.max(
      0,
      page.items.findIndex(({ id }) => id === playableId),
    );
    openPage(page, next);
    setAutoplay({ failedIds, openedId: page.items[next]?.id });
  }

  const continueStep = useEffectEvent(() => {
    // Under another page, such as the comments of the video that has ended, the feed stays where it is.
    if (!pending || !isFocused) return;
    const { delta, isAutoplay, request } = pending;
    // The user has opened another video in the meantime.
    if (!isSamePlace) {
      setPending(null);
      return;
    }
    if (target === 'firstPage' && firstPage.data) {
      setPending(null);
      openFirstPage(firstPage.data);
      return;
    }
    const step = decideStep({ target, isFetching, isStuck, hasRequested: request !== 'none' });
    if (step === 'wait' || (step === 'stuck' && request === 'stuck')) return;
    if (step === 'load') {
      setPending({ ...pending, request: 'sent' });
      missing.refetch();
    } else if (step === 'stuck' && isAutoplay) {
      setPending({ ...pending, request: 'stuck' });
    } else {
      setPending(null);
      if (typeof target === 'number') {
        open(target, isAutoplay);
        return;
      }
      leaveToUser();
      if (step !== 'move' && !isAutoplay) showToast(NOTICES[delta][step]);
    }
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs when anything changes that the step waits for
  useEffect(continueStep, [
    pending,
    playlistId,
    itemId,
    items.length,
    target,
    isFetching,
    isStuck,
    isFocused,
  ]);

  const isWaiting = pending?.request === 'stuck';
  useEffect(() => {
    if (!isWaiting) return;
    const toastId = showToast(AUTOPLAY_WAITS);
    // While the phone is locked, the toast waits for the user. It is wrong once the next video plays.
    return () => toastStore.getState().dismiss(toastId);
  }, [isWaiting]);
  useBackgroundRetry(missing, isWaiting && isStuck ? viewOf(missing) : null);
  // Nothing may start to play after the sleep timer has ended.
  useEffect(() => registerSleepTimerSink(() => setPending(null)), []);

  function go(step: Step, next = targetOf(step)) {
    if (typeof next === 'number') open(next, step.isAutoplay);
    else if (pending?.delta !== step.delta || pending.request === 'stuck')
      setPending({ ...step, playlistId, itemId, request: 'none' });
  }

  /** Returns what the player of the active video has to do. */
  function playNext(failed: readonly number[]): 'stop' | 'replay' | 'advanced' {
    setAutoplay({ ...autoplay, failedIds: failed });
    const step: Step = { delta: 1, isAutoplay: true };
    const next = targetOf(step, failed);
    if (next === null) return 'stop';
    if (next === index) return 'replay';
    go(step, next);
    return 'advanced';
  }

  return {
    stepPrevious: () => go({ delta: -1, isAutoplay: false }),
    stepNext: () => go({ delta: 1, isAutoplay: false }),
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
