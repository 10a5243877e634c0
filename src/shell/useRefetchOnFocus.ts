import type { UseQueryResult } from '@tanstack/react-query';
import { useFocusedEffect } from '@/core/navigation';

/**
 * Reads again whenever the screen comes to the front: for what changes elsewhere. What is being read already is not
 * asked for twice.
 */
export function useRefetchOnFocus({ isEnabled, refetch }: Pick<UseQueryResult, 'isEnabled' | 'refetch'>) {
  useFocusedEffect(() => {
    if (isEnabled) refetch({ cancelRefetch: false });
  });
}
