import { useEffect, useRef } from 'react';

interface LoadMoreState {
  hasNextPage: boolean;
  isFetchingNextPage: boolean;
  onLoadMore?: () => unknown;
}

/** For the end of a list, which may be reached many times: asks for one page at a time. */
export function useLoadMore({ hasNextPage, isFetchingNextPage, onLoadMore }: LoadMoreState) {
  const requested = useRef(false);
  const sawFetching = useRef(false);
  useEffect(() => {
    if (isFetchingNextPage) {
      sawFetching.current = true;
    } else if (sawFetching.current || !hasNextPage) {
      sawFetching.current = false;
      requested.current = false;
    }
  }, [hasNextPage, isFetchingNextPage]);

  return async () => {
    if (!onLoadMore || !hasNextPage || isFetchingNextPage || requested.current) return;
    requested.current = true;
    try {
      await onLoadMore();
    } catch {
      // Whoever loads the pages reports it.
    }
  };
}
