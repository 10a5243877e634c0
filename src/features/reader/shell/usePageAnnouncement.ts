import { type RefObject, useEffect, useEffectEvent, useRef } from 'react';
import { AccessibilityInfo } from 'react-native';
import { useNeedsTime, useScreenReaderEnabled } from '@/ui/hooks';
import { afterFrame } from '@/ui/press/afterFrame';
import type { PageNumber } from '../engine/progress/readingPosition';
import type { ReaderPageHandle } from '../page/ReaderPageView';

/**
 * Announces a new page, and moves the focus to its first words. Otherwise the focus of screen readers and keyboards would
 * stay where it was on the previous page. `start` is where the page starts in the text.
 */
export function usePageAnnouncement(
  page: RefObject<ReaderPageHandle | null>,
  start: number | undefined,
  pageNumber: PageNumber | null,
) {
  const isScreenReaderOn = useScreenReaderEnabled();
  const needsFocus = useNeedsTime();
  const announced = useRef(start);
  const focused = useRef(start);
  const announce = useEffectEvent(() => {
    if (needsFocus && focused.current !== start) afterFrame(() => page.current?.focusFirst());
    focused.current = start;
    // The pages of a long text are counted a little later.
    if (!pageNumber || announced.current === start) return;
    announced.current = start;
    if (!isScreenReaderOn) return;
    const place = `第 ${pageNumber.page} / ${pageNumber.count} 页`;
    AccessibilityInfo.announceForAccessibilityWithOptions(place, { queue: true });
  });
  const isCounted = pageNumber !== null;
  // biome-ignore lint/correctness/useExhaustiveDependencies: only a new page is announced
  useEffect(announce, [start, isCounted]);
}
