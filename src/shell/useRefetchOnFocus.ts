import type { UseQueryResult } from '@tanstack/react-query';
import { useFocusedEffect } from '@/core/navigation';

/** For data that changes elsewhere: refetches it whenever the screen becomes active. A running request continues. */
export function useRefetchOnFocus({ isEnabled, refetch }: Pick<UseQueryResult, 'isEnabled' | 'refetch'>) {
  useFocusedEffect(() => {
    if (isEnabled) refetch({ cancelRefetch: false });
  });
}
