import { useFocusEffect } from 'expo-router';
import { type EffectCallback, useCallback, useEffectEvent } from 'react';

/**
 * An effect for the time in which the calling screen is in front. It begins anew with another `cause`, and not
 * because the screen is drawn again.
 */
export function useFocusedEffect(effect: EffectCallback, cause?: unknown): void {
  // The compiler would have `run` among what the callback depends on.
  'use no memo';
  const run = useEffectEvent(effect);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another cause is a beginning
  useFocusEffect(useCallback(() => run(), [cause]));
}
