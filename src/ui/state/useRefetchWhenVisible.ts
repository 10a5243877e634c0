import { focusManager } from '@tanstack/react-query';
import { useEffectEvent } from 'react';
import { useFocusedEffect } from '@/core/navigation';
import type { ServerQuery } from './serverQuery';

const STALE_AFTER_MS = 60_000;

/** Refetches stale data when its screen becomes active, and when the user returns to the app. */
export function useRefetchWhenVisible({
  isEnabled = true,
  dataUpdatedAt = 0,
  staleAfterMs = STALE_AFTER_MS,
  refetch,
}: ServerQuery): void {
  const refetchIfStale = useEffectEvent(() => {
    // The device's clock may have been set back.
    const isFresh = Math.abs(Date.now() - dataUpdatedAt) < staleAfterMs;
    if (isEnabled && dataUpdatedAt > 0 && !isFresh && focusManager.isFocused())
      refetch({ cancelRefetch: false });
  });
  useFocusedEffect(() => {
    refetchIfStale();
    return focusManager.subscribe(() => refetchIfStale());
  });
}
