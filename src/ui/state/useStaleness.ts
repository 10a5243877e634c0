import { useIsOnline } from '@/ui/hooks';
import { type ServerPages, type ServerQuery, staleness } from './serverQuery';
import { useBackgroundRetry } from './useBackgroundRetry';

/** Why what is shown may be old, for a line that says so. A server that was not found is looked for again meanwhile. */
export function useStaleness(query: ServerQuery & Partial<ServerPages>) {
  const isOnline = useIsOnline();
  const current = staleness(query, isOnline);
  const { trying } = useBackgroundRetry(query, isOnline ? current : null);
  const isQuiet = trying !== null && query.isFetching;
  return {
    reason: isQuiet ? trying.state : current,
    /** Whether a read is under way that the reader knows of. */
    isRetrying: isOnline && query.isFetching && !isQuiet,
    canRetry: isOnline && !query.isFetching && !query.isPaused,
  };
}
