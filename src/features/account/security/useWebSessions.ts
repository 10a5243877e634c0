import { useUserQuery } from '@/core/serverQueries';
import { useRereadOnFocus } from '@/shell/useRereadOnFocus';

/** Read again whenever somebody comes back to the page or to the app, and forgotten with the page. */
export function useWebSessions(enabled: boolean) {
  const query = useUserQuery('listMyWebSessions', {
    enabled,
    staleTime: 30_000,
    gcTime: 0,
    refetchOnWindowFocus: () => 'always',
  });
  useRereadOnFocus(query);
  return query;
}
