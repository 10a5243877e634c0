import { type RefObject, useEffect, useEffectEvent, useRef } from 'react';
import { AccessibilityInfo } from 'react-native';
import { useNeedsTime, useScreenReaderEnabled } from '@/ui/hooks';
import { afterFrame } from '@/ui/press/afterFrame';
import type { ReaderPageHandle } from '../page/ReaderPageView';

/**
 * Announces a new page, and moves the focus to its first words. Otherwise the focus of screen readers and keyboards would
 * stay where it was on the previous page.
 */
export function usePageAnnouncement(page: RefObject<ReaderPageHandle | null>, index: number, count: number) {
  const isScreenReaderOn = useScreenReaderEnabled();
  const needsFocus = useNeedsTime();
  const announced = useRef(index);
  const announce = useEffectEvent(() => {
    if (announced.current === index) return;
    announced.current = index;
    if (isScreenReaderOn) {
      const place = `第 ${index + 1} / ${count} 页`;
      AccessibilityInfo.announceForAccessibilityWithOptions(place, { queue: true });
    }
    if (needsFocus) afterFrame(() => page.current?.focusFirst());
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: only a new page is announced
  useEffect(announce, [index]);
}
