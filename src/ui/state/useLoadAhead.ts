import { useEffect, useEffectEvent, useRef } from 'react';
import { listEnd, type ServerPages, type ServerQuery } from './serverQuery';

/** Returns a function to call when the user comes near the end of the list. It requests the next page. */
export function useLoadAhead(query: ServerQuery & Partial<ServerPages>, rowCount: number): () => void {
  /** The number of loaded rows when the user last came near the end, and when the next page was last requested. */
  const nearEnd = useRef({ seen: -1, asked: -1 });
  function loadAhead() {
    if (nearEnd.current.asked !== rowCount) nearEnd.current.asked = -1;
    const { seen, asked } = nearEnd.current;
    // A page that has failed, or that added no row, is only requested again by a press.
    if (seen !== rowCount || asked === rowCount) return;
    if (listEnd(query) !== 'more' || query.isFetching) return;
    nearEnd.current.asked = rowCount;
    query.fetchNextPage?.();
  }
  const followFetch = useEffectEvent(() => {
    // A refetch may have replaced the request for the next page.
    if (query.isFetching && !query.isFetchingNextPage) nearEnd.current.asked = -1;
    loadAhead();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: the next page has to wait until a refetch has ended
  useEffect(() => followFetch(), [query.isFetching, query.isFetchingNextPage]);

  return () => {
    nearEnd.current.seen = rowCount;
    loadAhead();
  };
}
