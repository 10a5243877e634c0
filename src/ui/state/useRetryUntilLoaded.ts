import { type ServerQuery, viewOf } from './serverQuery';
import { useBackgroundRetry } from './useBackgroundRetry';

/** For a query whose errors are not shown, such as that of a badge: retries it until it has loaded. */
export function useRetryUntilLoaded<Query extends ServerQuery>(query: Query): Query {
  useBackgroundRetry(query, viewOf(query));
  return query;
}
