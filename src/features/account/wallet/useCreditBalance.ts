import { useUserQuery } from '@/core/serverQueries';
import { useRereadOnFocus } from '@/shell/useRereadOnFocus';

/**
 * Read again whenever somebody comes back to the page or to the app: a reply that was left is charged later, and other
 * devices spend too.
 */
export function useCreditBalance(enabled = true) {
  const query = useUserQuery('getCreditBalance', { enabled, refetchOnWindowFocus: () => 'always' });
  useRereadOnFocus(query);
  return query;
}
