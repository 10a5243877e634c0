import { useUserQuery } from '@/core/serverQueries';
import { useRefetchOnFocus } from '@/shell/useRefetchOnFocus';

/**
 * Read again whenever somebody comes back to the page or to the app: a reply that was left is charged later, and other
 * devices spend too.
 */
export function useCreditBalance(enabled = true) {
  const query = useUserQuery('getCreditBalance', { enabled, refetchOnWindowFocus: () => 'always' });
  useRefetchOnFocus(query);
  return query;
}
