import type { FlashListRef } from '@shopify/flash-list';
import { type RefObject, useEffect, useEffectEvent, useRef } from 'react';
import { getScrollPosition, saveScrollPosition } from './scrollPositions';

/** In points. Smaller distances do not count as scrolled. */
export const AT_TOP = 8;

interface ListPositionOptions<Item> {
  list: RefObject<FlashListRef<Item> | null>;
  /** All loaded rows. */
  items: readonly Item[];
  keyExtractor: (item: Item) => string;
  /** The position is stored under this name, until the app is closed. */
  name: string | undefined;
  /** Whether the list shows the rows. */
  isReady: boolean;
}

/** Opens a list where the user has left it, and scrolls it to single rows. */
export function useListPosition<Item>({
  list,
  items,
  keyExtractor,
  name,
  isReady,
}: ListPositionOptions<Item>) {
  /** The list is scrolling by itself, to a stored position or to a row. A touch ends this. */
  const isAutoScrolling = useRef(false);
  const newest = useRef(items);
  useEffect(() => {
    newest.current = items;
  });

  async function bringToTop(key: string) {
    const index = newest.current.findIndex((item) => keyExtractor(item) === key);
    const top = list.current?.getLayout(index)?.y;
    if (!list.current || top === undefined) return;
    const distance = list.current.getFirstItemOffset() + top - list.current.getAbsoluteLastScrollOffset();
    if (Math.abs(distance) > AT_TOP) await list.current.scrollToIndex({ index, animated: true });
  }

  const restore = useEffectEvent(async () => {
    const position = name === undefined ? undefined : getScrollPosition(name);
    if (!position) return;
    const index = items.findIndex((item) => keyExtractor(item) === position.rowKey);
    if (index < 0) return;
    isAutoScrolling.current = true;
    await list.current?.scrollToIndex({ index, viewOffset: position.offset, animated: false });
    if (!isAutoScrolling.current) return;
    // The list scrolls no further than to the last row, although there may be content below it.
    const top = list.current?.getLayout(index)?.y;
    if (!list.current || top === undefined) return;
    const offset = list.current.getFirstItemOffset() + top + position.offset;
    list.current.scrollToOffset({ offset, animated: false });
  });
  useEffect(() => {
    if (isReady) void restore();
  }, [isReady]);

  return {
    /** Call this when the user touches the list, or when it scrolls for another reason. */
    stopAutoScroll() {
      isAutoScrolling.current = false;
    },

    async scrollToRow(key: string) {
      isAutoScrolling.current = true;
      await bringToTop(key);
      // During an animated scroll, the list ignores that rows above or its own height have changed. So the row may have
      // ended up elsewhere: scroll to it once more.
      if (isAutoScrolling.current) await bringToTop(key);
    },

    /** Call this whenever the list scrolls, with its new offset. */
    save(offset: number) {
      if (name === undefined || !list.current) return;
      const index = list.current.getFirstVisibleIndex();
      const item = items[index];
      const top = list.current.getLayout(index)?.y;
      if (offset <= AT_TOP || !item || top === undefined) saveScrollPosition(name, null);
      else {
        const within = offset - list.current.getFirstItemOffset() - top;
        saveScrollPosition(name, { rowKey: keyExtractor(item), offset: within });
      }
    },
  };
}
