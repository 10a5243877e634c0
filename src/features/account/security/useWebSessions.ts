import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { useUserQuery } from '@/core/serverQueries';

/** Read again whenever somebody comes back to the page or to the app, and forgotten with the page. */
export function useWebSessions(enabled: boolean) {
  const query = useUserQuery('listMyWebSessions', {
    enabled,
    staleTime: 30_000,
    gcTime: 0,
    refetchOnWindowFocus: () => 'always',
  });
  const { refetch } = query;
  useFocusEffect(
    useCallback(() => {
      if (enabled) refetch({ cancelRefetch: false });
    }, [enabled, refetch]),
  );
  return query;
}
