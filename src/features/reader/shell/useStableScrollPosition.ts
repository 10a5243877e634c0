import type { FlashListRef } from '@shopify/flash-list';
import { useEffect, useEffectEvent, useRef } from 'react';

/** The list has measured its rows anew by then. */
const SETTLED_MS = 400;

/**
 * Keeps the line at the upper edge of a scrolling text in its place while the text changes its size, which pushes it
 * away. The list needs `props`.
 */
export function useStableScrollPosition<Row>(fontSize: number, lineHeight: number) {
  const list = useRef<FlashListRef<Row>>(null);
  /** The first row in sight, and which share of it has been read; null above the text. */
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
  // biome-ignore lint/correctness/useExhaustiveDependencies: another size is what moves the line
  useEffect(() => {
    if (isFirst.current) isFirst.current = false;
    else keep();
  }, [fontSize, lineHeight]);
  useEffect(() => () => clearTimeout(settling.current), []);

  return { ref: list, onScroll: note, onScrollBeginDrag: letGo, onCommitLayoutEffect: restore };
}
