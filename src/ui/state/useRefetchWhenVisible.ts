import { focusManager } from '@tanstack/react-query';
import { useEffectEvent } from 'react';
import { useFocusedEffect } from '@/core/navigation';
import type { ServerQuery } from './serverQuery';

const FRESH_MS = 60_000;

/** Reads again what has grown old: when its screen comes to the front, and when the app does while it is there. */
export function useRefetchWhenVisible({ isEnabled = true, dataUpdatedAt = 0, refetch }: ServerQuery): void {
  const renew = useEffectEvent(() => {
    // The phone's clock may have been put back.
    const isFresh = Math.abs(Date.now() - dataUpdatedAt) < FRESH_MS;
    if (isEnabled && dataUpdatedAt > 0 && !isFresh && focusManager.isFocused())
      refetch({ cancelRefetch: false });
  });
  useFocusedEffect(() => {
    renew();
    return focusManager.subscribe(() => renew());
  });
}
