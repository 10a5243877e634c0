import { createStore, useStore } from 'zustand';
import type { TabName } from '@/core/navigation';

type ScrollToTop = () => void;

export interface ShellState {
  /** The number on the messages tab. */
  chatUnread: number;
  /** The red dot on the settings tab. */
  meDot: boolean;
  /** The tab bar is dark and translucent, as over the videos. */
  immersive: boolean;
  tabBarHidden: boolean;
  /** Called for a double tap on the selected tab. */
  scrollToTopHandlers: Partial<Record<TabName, ScrollToTop>>;
  setChatUnread(count: number): void;
  setMeDot(shown: boolean): void;
  setImmersive(immersive: boolean): void;
  setTabBarHidden(hidden: boolean): void;
  /** Each tab has one handler. A new one replaces it, and null removes it. */
  registerScrollToTop(tab: TabName, handler: ScrollToTop | null): void;
}

/** State that features set for the tab bar. */
export const shellStore = createStore<ShellState>()((set) => ({
  chatUnread: 0,
  meDot: false,
  immersive: false,
  tabBarHidden: false,
  scrollToTopHandlers: {},
  setChatUnread: (count) => set({ chatUnread: Math.max(0, Math.floor(count)) }),
  setMeDot: (meDot) => set({ meDot }),
  setImmersive: (immersive) => set({ immersive }),
  setTabBarHidden: (tabBarHidden) => set({ tabBarHidden }),
  registerScrollToTop: (tab, handler) =>
    set(({ scrollToTopHandlers: { [tab]: _previous, ...others } }) => ({
      scrollToTopHandlers: handler ? { ...others, [tab]: handler } : others,
    })),
}));

export const useShell = <Selected>(selector: (shell: ShellState) => Selected): Selected =>
  useStore(shellStore, selector);
