import { type RefObject, useEffect } from 'react';
import type { TabName } from '@/core/navigation';
import { shellStore } from './shellStore';

/** Lets a second quick press on a tab that is in front bring its list back to the top. */
export function useScrollToTop(tab: TabName, list: RefObject<{ scrollToTop(): void } | null>): void {
  useEffect(() => {
    const { registerScrollToTop } = shellStore.getState();
    const scrollToTop = () => list.current?.scrollToTop();
    registerScrollToTop(tab, scrollToTop);
    return () => {
      // The screen that takes this one's place may have come before this one goes.
      if (shellStore.getState().scrollToTopHandlers[tab] === scrollToTop) registerScrollToTop(tab, null);
    };
  }, [tab, list]);
}
