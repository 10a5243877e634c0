import { useEffect, useRef, useState } from 'react';
import { AccessibilityInfo } from 'react-native';
import { useSingleAction } from '@/ui/form';
import { type LoadOlderMessages, loadOlderUntilImage } from './loadOlderUntilImage';

export const announce = (text: string) => AccessibilityInfo.announceForAccessibility(text);

export type OlderImagesOutcome = 'failed' | 'no-images';

/** Looks for pictures before the oldest one that is loaded. */
export function useOlderImages(hasOlder: boolean, loadOlder: LoadOlderMessages | undefined) {
  const { pending, run } = useSingleAction();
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
    setOutcome(null);
    announce('正在加载更早的图片');
    const found = await loadOlderUntilImage(async () => latest.current?.() ?? null);
    if (!latest.current) return;
    if (found === 'exhausted') announce('已经是第一张');
    if (found === 'failed' || found === 'no-images') setOutcome(found);
  }

  return {
    isSearching: pending,
    outcome,
    forgetOutcome: () => setOutcome(null),
    search: () => (hasOlder && loadOlder ? run(search) : announce('已经是第一张')),
  };
}
