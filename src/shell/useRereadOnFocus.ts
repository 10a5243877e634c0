import type { UseQueryResult } from '@tanstack/react-query';
import { useWhileInFront } from '@/core/navigation';

/**
 * Reads again whenever the screen comes to the front: for what changes elsewhere. What is being read already is not
 * asked for twice.
 */
export function useRereadOnFocus({ isEnabled, refetch }: Pick<UseQueryResult, 'isEnabled' | 'refetch'>) {
  useWhileInFront(() => {
    if (isEnabled) refetch({ cancelRefetch: false });
  });
}
