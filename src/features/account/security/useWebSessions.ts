import { useUserQuery } from '@/core/serverQueries';
import { useRefetchOnFocus } from '@/shell/useRefetchOnFocus';

/** Read again whenever somebody comes back to the page or to the app, and forgotten with the page. */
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
