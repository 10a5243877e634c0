import { useUserQuery } from '@/core/serverQueries';
import { useRefetchOnFocus } from '@/shell/useRefetchOnFocus';

/**
 * Refetched whenever the page or the app becomes active: a reply may be charged after the user has stopped waiting for
 * it, and other devices spend credits too.
 */
export function useCreditBalance(enabled = true) {
  const query = useUserQuery('getCreditBalance', { enabled, refetchOnWindowFocus: () => 'always' });
  useRefetchOnFocus(query);
  return query;
}
