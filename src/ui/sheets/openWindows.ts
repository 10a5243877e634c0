import { useEffect, useEffectEvent } from 'react';
import { ignoreNextTapHere } from '../press/ignoredTaps';

/** How to close each window that lies over the pages, in the order in which they were opened. */
const open = new Set<() => void>();

export function useOpenWindow(isOpen: boolean, close: () => void): void {
  const latest = useEffectEvent(close);
  useEffect(() => {
    if (!isOpen) return;
    const closeIt = () => latest();
    open.add(closeIt);
    return () => {
      open.delete(closeIt);
      ignoreNextTapHere();
    };
  }, [isOpen]);
}

export const hasOpenWindow = (): boolean => open.size > 0;

/** Closes the newest one. */
export function closeTopWindow(): boolean {
  const close = [...open].at(-1);
  close?.();
  return close !== undefined;
}

/** For whoever leads to another page from outside: windows would stay in front of it. */
export function closeWindows(): void {
  for (const close of [...open].reverse()) close();
}
