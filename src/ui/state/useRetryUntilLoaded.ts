import { type ServerQuery, viewOf } from './serverQuery';
import { useBackgroundRetry } from './useBackgroundRetry';

/** For a read of which nobody would see that it has failed, such as that of a badge: it goes on trying by itself. */
export function useRetryUntilLoaded<Query extends ServerQuery>(query: Query): Query {
  useBackgroundRetry(query, viewOf(query));
  return query;
}
