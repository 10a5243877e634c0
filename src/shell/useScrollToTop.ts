import { type RefObject, useEffect } from 'react';
import type { TabName } from '@/core/navigation';
import { shellStore } from './shellStore';

/** A double tap on the selected tab scrolls this list to the top. */
export function useScrollToTop(tab: TabName, list: RefObject<{ scrollToTop(): void } | null>): void {
  useEffect(() => {
    const { registerScrollToTop } = shellStore.getState();
    const scrollToTop = () => list.current?.scrollToTop();
    registerScrollToTop(tab, scrollToTop);
    return () => {
      // The next screen may have registered its handler before this one is unmounted.
      if (shellStore.getState().scrollToTopHandlers[tab] === scrollToTop) registerScrollToTop(tab, null);
    };
  }, [tab, list]);
}
