import type { FlashListRef } from '@shopify/flash-list';
import { useEffect, useEffectEvent, useRef } from 'react';

/** After this time, the list has measured its rows in the new size. */
const SETTLED_MS = 400;

/** Keeps the first visible line in place while the text size changes. Pass the returned props to the list. */
export function useStableScrollPosition<Row>(fontSize: number, lineHeight: number) {
  const list = useRef<FlashListRef<Row>>(null);
  /** The first visible row, and the share of it that is above the screen; null while the header is visible. */
  const line = useRef<{ index: number; share: number } | null>(null);
  const settleTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const stopRestoring = () => {
    clearTimeout(settleTimer.current);
    settleTimer.current = undefined;
  };

  function saveLine() {
    if (!list.current || settleTimer.current) return;
    const index = list.current.getFirstVisibleIndex();
    const row = list.current.getLayout(index);
    const inText = list.current.getAbsoluteLastScrollOffset() - list.current.getFirstItemOffset();
    line.current = row && inText > 0 ? { index, share: (inText - row.y) / row.height } : null;
  }

  function restore() {
    const row = line.current && list.current?.getLayout(line.current.index);
    if (!settleTimer.current || !row || !line.current || !list.current) return;
    const offset = list.current.getFirstItemOffset() + row.y + line.current.share * row.height;
    list.current.scrollToOffset({ offset, animated: false });
  }

  const handleSizeChange = useEffectEvent(() => {
    stopRestoring();
    settleTimer.current = setTimeout(stopRestoring, SETTLED_MS);
    restore();
  });
  const isFirst = useRef(true);
  // biome-ignore lint/correctness/useExhaustiveDependencies: lines only move when the text size changes
  useEffect(() => {
    if (isFirst.current) isFirst.current = false;
    else handleSizeChange();
  }, [fontSize, lineHeight]);
  useEffect(() => () => clearTimeout(settleTimer.current), []);

  return { ref: list, onScroll: saveLine, onScrollBeginDrag: stopRestoring, onCommitLayoutEffect: restore };
}
