import { useEffect, useRef, useState } from 'react';
import { AccessibilityInfo } from 'react-native';
import { type LoadOlderMessages, loadOlderUntilImage } from './loadOlderUntilImage';

export const announce = (text: string) => AccessibilityInfo.announceForAccessibility(text);

export type OlderImagesOutcome = 'failed' | 'no-images';

/** Looks for pictures before the oldest one that is loaded. */
export function useOlderImages(hasOlder: boolean, loadOlder: LoadOlderMessages | undefined) {
  // Not as for a button: where the finger was that has asked, the next swipe begins at once.
  const [isSearching, setIsSearching] = useState(false);
  const [outcome, setOutcome] = useState<OlderImagesOutcome | null>(null);
  /** Each page that arrives brings a loader for the one before it. */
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
    forgetOutcome: () => setOutcome(null),
    search: () => (hasOlder && loadOlder ? search() : announce('已经是第一张')),
  };
}
