import { useEffect, useEffectEvent, useState } from 'react';
import { showToast } from '@/ui/toastStore';
import type { ArchiveItem } from '../archive/archive';
import type { FeedOrder } from '../archive/archiveOrder';
import type { PlaylistVideos } from '../archive/archiveQueries';
import {
  decideFullscreenNext,
  decideFullscreenPrevious,
  decidePendingFullscreenNext,
} from '../player/fullscreenSession';

const NOTICES = {
  'collection-head': '已经是本合集第一条',
  'collection-tail': '已经是本合集最后一条',
  'loaded-window-tail': '反转顺序只覆盖已加载内容',
  error: '下一页暂不可用，请重试',
};

interface FeedPlace {
  playlistId: number | undefined;
  index: number;
  item: ArchiveItem | null;
  order: FeedOrder;
  pages: PlaylistVideos;
}

/** One video back or on, by a button or a swipe in fullscreen. */
export function useFeedSteps(
  { playlistId, index, item, order, pages }: FeedPlace,
  selectItem: (index: number) => void,
) {
  const { hasNextPage, isError, isFetchingNextPage, requestNextPage } = pages;
  const loadedCount = pages.items.length;
  /** The last loaded video, when the viewer wants to go on from it and the next page is not there yet. */
  const [waitsAt, setWaitsAt] = useState<{ playlistId?: number; itemId?: number } | null>(null);

  const goOn = useEffectEvent(() => {
    if (!waitsAt) return;
    const isStillThere = waitsAt.playlistId === playlistId && waitsAt.itemId === item?.id;
    const step = isStillThere
      ? decidePendingFullscreenNext({
          fromIndex: index,
          loadedCount,
          isFetching: isFetchingNextPage,
          hasNextPage,
          isError,
        })
      : null;
    if (step?.kind === 'wait') return;
    setWaitsAt(null);
    if (step?.kind === 'move') selectItem(step.index);
    else if (step) showToast(NOTICES[step.kind]);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: whatever may end the wait
  useEffect(goOn, [waitsAt, playlistId, item?.id, loadedCount, hasNextPage, isError, isFetchingNextPage]);

  return {
    stepPrevious() {
      const step = decideFullscreenPrevious(index);
      if (step.kind === 'move') selectItem(step.index);
      else showToast(NOTICES[step.kind]);
    },
    stepNext() {
      const step = decideFullscreenNext({ index, loadedCount, hasNextPage, order });
      if (step.kind === 'move') selectItem(step.index);
      else if (step.kind !== 'load-next') showToast(NOTICES[step.kind]);
      else if (!waitsAt) {
        setWaitsAt({ playlistId, itemId: item?.id });
        requestNextPage();
      }
    },
  };
}
