import { useEffect, useEffectEvent } from 'react';
import { registerAndroidBackHandler } from '@/core/platform/backHandler';

/** Takes the back button before the screens around this one. The handler answers whether it did something. */
export function useAndroidBackHandler(handler: () => boolean, enabled = true): void {
  const onBack = useEffectEvent(handler);
  useEffect(() => {
    if (enabled) return registerAndroidBackHandler(() => onBack());
  }, [enabled]);
}
