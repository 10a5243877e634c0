import { useEffectEvent } from 'react';
import { useFocusedEffect } from '@/core/navigation';
import { registerAndroidBackHandler } from '@/core/platform/backHandler';

/**
 * Takes the back button before the screens around this one, while this one is in front. The handler answers whether
 * it did something.
 */
export function useAndroidBackHandler(handler: () => boolean, enabled = true): void {
  const onBack = useEffectEvent(handler);
  useFocusedEffect(() => {
    if (enabled) return registerAndroidBackHandler(() => onBack());
  }, enabled);
}
