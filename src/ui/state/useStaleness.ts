import { useIsOnline } from '@/ui/hooks';
import { type ServerPages, type ServerQuery, staleness } from './serverQuery';
import { useBackgroundRetry } from './useBackgroundRetry';

/** Returns why the shown data may be stale, and retries in the background. */
export function useStaleness(query: ServerQuery & Partial<ServerPages>) {
  const isOnline = useIsOnline();
  const current = staleness(query, isOnline);
  const { trying } = useBackgroundRetry(query, isOnline ? current : null);
  const isQuiet = trying !== null && query.isFetching;
  return {
    reason: isQuiet ? trying.state : current,
    /** Whether a request is running that is no background retry. */
    isRetrying: isOnline && query.isFetching && !isQuiet,
    canRetry: isOnline && !query.isFetching && !query.isPaused,
  };
}
