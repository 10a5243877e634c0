import { useUserQuery } from '@/core/serverQueries';
import { useRefetchOnFocus } from '@/shell/useRefetchOnFocus';

/** Refetched whenever the page or the app becomes active. Not cached after the page is closed. */
export function useWebSessions(enabled: boolean) {
  const query = useUserQuery('listMyWebSessions', {
    enabled,
    staleTime: 30_000,
    gcTime: 0,
    refetchOnWindowFocus: () => 'always',
  });
  useRefetchOnFocus(query);
  return query;
}
