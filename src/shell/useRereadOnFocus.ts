import type { UseQueryResult } from '@tanstack/react-query';
import { useFocusEffect } from 'expo-router';
import { useCallback, useEffectEvent } from 'react';

/**
 * Reads again whenever the screen comes to the front: for what changes elsewhere. What is being read already is not
 * asked for twice.
 */
export function useRereadOnFocus({ isEnabled, refetch }: Pick<UseQueryResult, 'isEnabled' | 'refetch'>) {
  const reread = useEffectEvent(() => {
    if (isEnabled) refetch({ cancelRefetch: false });
  });
  useFocusEffect(useCallback(() => reread(), []));
}
