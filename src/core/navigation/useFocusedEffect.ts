import { useFocusEffect } from 'expo-router';
import { type EffectCallback, useCallback, useEffectEvent } from 'react';

/**
 * Runs an effect while the calling screen is focused. It runs again when `cause` changes, but not after every render.
 */
export function useFocusedEffect(effect: EffectCallback, cause?: unknown): void {
  // The React Compiler would add `run` to the dependencies of the callback.
  'use no memo';
  const run = useEffectEvent(effect);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new cause has to run the effect again
  useFocusEffect(useCallback(() => run(), [cause]));
}
