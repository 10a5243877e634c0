import type { FlashListRef } from '@shopify/flash-list';
import { useQueryClient } from '@tanstack/react-query';
import { type RefObject, useEffect, useEffectEvent, useRef } from 'react';
import { refetchRows } from '@/core/cache/pagedListOptions';
import type { ServerQuery } from './serverQuery';

/** This many rows above and below the visible ones are refetched with them. */
const NEARBY_ROWS = 5;
/** Rows are refetched only after scrolling has paused for this long, because an update would stop the scrolling. */
const SCROLL_PAUSE_MS = 200;

/** Keeps the visible rows up to date. Returns a function to call whenever the list scrolls. */
export function useRefetchVisibleRows<Item>(
  list: RefObject<FlashListRef<Item> | null>,
  query: ServerQuery,
  /** The rows that the list shows. */
  items: readonly Item[],
  keyExtractor: (item: Item) => string,
): () => void {
  const queryClient = useQueryClient();
  function refetchVisible() {
    if (items.length === 0 || !list.current) return;
    const { startIndex, endIndex } = list.current.computeVisibleIndices();
    const seen = items.slice(Math.max(0, startIndex - NEARBY_ROWS), endIndex + 1 + NEARBY_ROWS);
    refetchRows(queryClient, seen.map(keyExtractor));
  }
  const pauseTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(pauseTimer.current), []);
  const refetchVisibleNow = useEffectEvent(refetchVisible);
  // biome-ignore lint/correctness/useExhaustiveDependencies: after each response, other visible rows may be stale
  useEffect(() => refetchVisibleNow(), [query.isFetching, query.data]);

  return () => {
    clearTimeout(pauseTimer.current);
    pauseTimer.current = setTimeout(refetchVisible, SCROLL_PAUSE_MS);
  };
}
