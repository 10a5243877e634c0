import { useEffectEvent } from 'react';
import { useFocusedEffect } from '@/core/navigation';
import { registerAndroidBackHandler } from '@/core/platform/backHandler';

/**
 * Handles the back button before the screens around this one, while this screen is active. The handler returns whether
 * it has done something.
 */
export function useAndroidBackHandler(handler: () => boolean, enabled = true): void {
  const onBack = useEffectEvent(handler);
  useFocusedEffect(() => {
    if (enabled) return registerAndroidBackHandler(() => onBack());
  }, enabled);
}
