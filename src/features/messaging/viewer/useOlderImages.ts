import { useEffect, useRef, useState } from 'react';
import { AccessibilityInfo } from 'react-native';
import { type LoadOlderMessages, loadOlderUntilImage } from './loadOlderUntilImage';

export const announce = (text: string) => AccessibilityInfo.announceForAccessibility(text);

export type OlderImagesOutcome = 'failed' | 'no-images';

export function useOlderImages(hasOlder: boolean, loadOlder: LoadOlderMessages | undefined) {
  // Not `useSingleAction`: it ignores another touch at the same place, where the next swipe may start.
  const [isSearching, setIsSearching] = useState(false);
  const [outcome, setOutcome] = useState<OlderImagesOutcome | null>(null);
  /** Each loaded page comes with a new function for the page before it. */
  const latest = useRef(loadOlder);
  useEffect(() => {
    latest.current = loadOlder;
    return () => {
      latest.current = undefined;
    };
  }, [loadOlder]);

  async function search() {
    if (isSearching) return;
    setIsSearching(true);
    setOutcome(null);
    announce('正在加载更早的图片');
    const found = await loadOlderUntilImage(async () => latest.current?.() ?? null);
    setIsSearching(false);
    if (!latest.current) return;
    if (found === 'exhausted') announce('已经是第一张');
    if (found === 'failed' || found === 'no-images') setOutcome(found);
  }

  return {
    isSearching,
    outcome,
    clearOutcome: () => setOutcome(null),
    search: () => (hasOlder && loadOlder ? search() : announce('已经是第一张')),
  };
}
