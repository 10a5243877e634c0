import { useEffect, useEffectEvent } from 'react';
import { reportOpened } from '@/core/platform/web/backKey';
import { ignoreNextTapHere } from '../press/ignoredTaps';

/** The functions that close the windows over the pages, oldest window first. */
const open = new Set<() => void>();

export function useOpenWindow(isOpen: boolean, close: () => void): void {
  const latest = useEffectEvent(close);
  useEffect(() => {
    if (!isOpen) return;
    const closeIt = () => latest();
    open.add(closeIt);
    reportOpened();
    return () => {
      open.delete(closeIt);
      ignoreNextTapHere();
    };
  }, [isOpen]);
}

export const hasOpenWindow = (): boolean => open.size > 0;

/** Returns false when no window is open. */
export function closeTopWindow(): boolean {
  const close = [...open].at(-1);
  close?.();
  return close !== undefined;
}

/** Call this when the app opens another page by itself, for example for a link: windows would cover that page. */
export function closeWindows(): void {
  for (const close of [...open].reverse()) close();
}
