import type { FlashListRef } from '@shopify/flash-list';
import { useEffect, useEffectEvent, useRef } from 'react';

/** After this time, the list has measured its rows in the new size. */
const SETTLED_MS = 400;

/** Keeps the first visible line in place while the text size changes. Pass the returned props to the list. */
export function useStableScrollPosition<Row>(fontSize: number, lineHeight: number) {
  const list = useRef<FlashListRef<Row>>(null);
  /** The first visible row, and the share of it that is above the screen; null while the header is visible. */
  const line = useRef<{ index: number; share: number } | null>(null);
  const settling = useRef<ReturnType<typeof setTimeout>>(undefined);
  const letGo = () => {
    clearTimeout(settling.current);
    settling.current = undefined;
  };

  function note() {
    if (!list.current || settling.current) return;
    const index = list.current.getFirstVisibleIndex();
    const row = list.current.getLayout(index);
    const inText = list.current.getAbsoluteLastScrollOffset() - list.current.getFirstItemOffset();
    line.current = row && inText > 0 ? { index, share: (inText - row.y) / row.height } : null;
  }

  function restore() {
    const row = line.current && list.current?.getLayout(line.current.index);
    if (!settling.current || !row || !line.current || !list.current) return;
    const offset = list.current.getFirstItemOffset() + row.y + line.current.share * row.height;
    list.current.scrollToOffset({ offset, animated: false });
  }

  const keep = useEffectEvent(() => {
    letGo();
    settling.current = setTimeout(letGo, SETTLED_MS);
    restore();
  });
  const isFirst = useRef(true);
  // biome-ignore lint/correctness/useExhaustiveDependencies: lines only move when the text size changes
  useEffect(() => {
    if (isFirst.current) isFirst.current = false;
    else keep();
  }, [fontSize, lineHeight]);
  useEffect(() => () => clearTimeout(settling.current), []);

  return { ref: list, onScroll: note, onScrollBeginDrag: letGo, onCommitLayoutEffect: restore };
}
