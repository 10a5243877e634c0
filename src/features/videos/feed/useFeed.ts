import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { useFlag } from '@/core/services';
import { shellStore } from '@/shell/shellStore';
import type { ArchivePlaylist } from '../archive/archive';
import {
  allFeedPlaylist,
  archivePageForEpisode,
  DEFAULT_FEED_ORDER,
  flipOrder,
  isAllFeed,
  PAGE_SIZE,
  shouldPrefetchNextPage,
  wrapIndex,
} from '../archive/archiveOrder';
import { useArchiveCatalog, usePlaylistVideos, usePrefetchPlaylists } from '../archive/archiveQueries';
import { nextPlayableItemId } from './autoAdvance';
import type { FeedIntent } from './feedIntent';
import type { FeedPosition } from './feedPositions';
import type { PageJump } from './pager/FeedPager';
import { useFeedNavigation } from './useFeedNavigation';
import { useFeedSteps } from './useFeedSteps';
import { useRestoreSearch } from './useRestoreSearch';

const targetOf = ({ playlistId, archiveId, episodeNumber }: FeedIntent): FeedPosition => ({
  playlistId,
  videoId: archiveId,
  ...(episodeNumber && { episodeNumber }),
});

/** The page to begin with when a playlist is opened for one of its episodes. */
function startPageFor(playlist: ArchivePlaylist | null, target: FeedPosition | null): number | undefined {
  if (!playlist || isAllFeed(playlist) || target?.playlistId !== playlist.id) return undefined;
  const itemCount = target.itemCount || playlist.itemCount;
  if (!target.episodeNumber || itemCount <= 0) return undefined;
  return archivePageForEpisode(itemCount, target.episodeNumber, PAGE_SIZE);
}

/** What the feed shows, and every way to move on in it. `color` marks the playlist of everything. */
export function useFeed(intent: FeedIntent | null, color: string) {
  const isOn = useFlag('video_matrix_feed');
  const { catalog, ...catalogState } = useArchiveCatalog(isOn);
  const playlists =
    catalog.playlists.length > 0 ? [allFeedPlaylist(catalog.totalItems, color), ...catalog.playlists] : [];
  const navigation = useFeedNavigation(playlists, intent && targetOf(intent), catalogState.isFetching);
  const { playlistIndex, restoreTarget, setItemIndex, finishRestore, reconcileItems } = navigation;
  const playlist = playlists[playlistIndex] ?? null;

  const [start, setStart] = useState<{ playlistId?: number; page?: number }>({});
  let startPage = start.page;
  if (start.playlistId !== playlist?.id) {
    startPage = startPageFor(playlist, restoreTarget);
    setStart({ playlistId: playlist?.id, page: startPage });
  }
  const [order, setOrder] = useState(DEFAULT_FEED_ORDER);
  const pages = usePlaylistVideos(playlist, isOn, { order, startPage });
  const { items, hasNextPage, requestNextPage } = pages;

  // Told in an effect, the first item would hold up the first drawing.
  if (navigation.itemId === undefined && items.length > 0) reconcileItems(items);
  const activeIndex = Math.max(0, Math.min(navigation.itemIndex, items.length - 1));
  // While an item is looked for, and when it is not there, the first one only holds its place.
  const activeItem = restoreTarget || navigation.restoreMissed ? null : (items[activeIndex] ?? null);

  const [jump, setJump] = useState<PageJump>({ page: 0 });
  const [awaitsFirstPlay, setAwaitsFirstPlay] = useState(true);

  /** Takes over where a finger has brought the list. */
  function followListIndex(index: number) {
    const item = items[index];
    if (item?.id !== activeItem?.id) setAwaitsFirstPlay(false);
    setItemIndex(index, item?.id);
  }

  function selectItem(index: number) {
    if (!items[index]) return;
    followListIndex(index);
    setJump({ page: index });
  }

  const steps = useFeedSteps(
    { playlistId: playlist?.id, index: activeIndex, item: activeItem, order, pages },
    selectItem,
  );

  /** The reply to the end of the active video. */
  function advanceOnEnd(): 'stop' | 'replay' | 'advanced' {
    const nextId = nextPlayableItemId(activeItem?.id, items);
    const next = items.findIndex(({ id }) => id === nextId);
    if (next < 0) return 'stop';
    if (nextId === activeItem?.id) return 'replay';
    selectItem(next);
    return 'advanced';
  }

  const lastItems = useRef(items);
  const keepItem = useEffectEvent(() => {
    const hasChanged = lastItems.current !== items;
    lastItems.current = items;
    if (items.length === 0) return;
    const index = reconcileItems(items);
    if (hasChanged && index !== activeIndex && !restoreTarget) setJump({ page: index });
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: other items may stand in another order
  useLayoutEffect(keepItem, [items]);

  const isOpened = restoreTarget?.playlistId === playlist?.id;
  useRestoreSearch(
    isOpened ? restoreTarget : null,
    pages,
    (index) => {
      setItemIndex(index, items[index]?.id);
      setJump({ page: index });
      finishRestore();
    },
    () => finishRestore(false),
  );

  function loadAhead() {
    if (order === 'desc' && shouldPrefetchNextPage(activeIndex, items.length)) requestNextPage();
  }
  const goOnLoading = useEffectEvent(loadAhead);
  // biome-ignore lint/correctness/useExhaustiveDependencies: asked again at every item
  useEffect(goOnLoading, [activeIndex, items.length, hasNextPage, order]);

  const prefetchPlaylists = usePrefetchPlaylists();
  const loadNeighbours = useEffectEvent(() => {
    if (playlists.length < 2) return;
    const neighbours = [playlistIndex - 1, playlistIndex + 1].map((index) =>
      wrapIndex(index, playlists.length),
    );
    prefetchPlaylists(neighbours.flatMap((index) => playlists[index] ?? []));
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: other playlists have other neighbours
  useEffect(loadNeighbours, [catalog.playlists, playlistIndex]);

  const scrollToTop = useEffectEvent(() => {
    setItemIndex(0);
    setJump({ page: 0, animated: true });
  });
  useEffect(() => {
    const { registerScrollToTop } = shellStore.getState();
    registerScrollToTop('videos', () => scrollToTop());
    return () => registerScrollToTop('videos', null);
  }, []);

  return {
    ...navigation,
    isOn,
    catalog: { ...catalog, ...catalogState },
    playlists,
    playlist,
    pages,
    order,
    jump,
    activeIndex,
    activeItem,
    awaitsFirstPlay,
    onUserPlay: () => setAwaitsFirstPlay(false),
    selectItem,
    followListIndex,
    ...steps,
    advanceOnEnd,
    /** Near the end of what is loaded it asks for more, also when that has failed before. */
    loadAhead,
    /** The same item stays in front. */
    toggleOrder: () => setOrder(flipOrder(order)),
  };
}

export type Feed = ReturnType<typeof useFeed>;
