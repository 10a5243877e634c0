import { focusManager, useQueryClient } from '@tanstack/react-query';
import { type ReactElement, useEffect, useEffectEvent } from 'react';
import { restartFirstReads } from '@/core/cache/restartFirstReads';
import { describeError, type ErrorDescription } from './describeError';
import { EmptyState, type EmptyStateProps, type StateAction } from './EmptyState';
import { ErrorState } from './ErrorState';
import { LoadingState } from './LoadingState';
import { OfflineState } from './OfflineState';
import type { ServerQuery, ServerState } from './serverQuery';

interface FailureWords extends Partial<ErrorDescription> {
  /** Where else to go. */
  action?: StateAction;
}

/** What a screen says in its own words while it has nothing to show. */
export interface StateWords {
  /** What is heard while it loads, or what is drawn in that time. */
  loading?: string | ReactElement;
  offline?: { title?: string; hint?: string };
  /** Takes the place of the words for every failure, or of some of them. */
  failed?: FailureWords | ((error: unknown) => FailureWords);
  empty?: Omit<EmptyStateProps, 'fullscreen'>;
}

interface InsteadOfDataProps extends StateWords {
  query: ServerQuery;
  state: Exclude<ServerState, 'ready'>;
}

/** Draws the one state that a read is in, and goes on by itself as soon as that may help. */
export function InsteadOfData({ query, state, loading, offline, failed, empty }: InsteadOfDataProps) {
  const queryClient = useQueryClient();
  const retry = () => {
    query.refetch();
  };
  // The cache itself goes on when the network returns. A person who comes back expects a fresh try too.
  const comeBack = useEffectEvent(retry);
  const isOffline = state === 'offline';
  useEffect(() => {
    if (isOffline) return focusManager.subscribe((isFocused) => isFocused && comeBack());
  }, [isOffline]);

  switch (state) {
    case 'loading':
      if (typeof loading === 'object') return loading;
      return <LoadingState label={loading} onRetry={() => restartFirstReads(queryClient)} />;
    case 'offline':
      return <OfflineState {...offline} onRetry={retry} />;
    case 'failed': {
      const own = typeof failed === 'function' ? failed(query.error) : failed;
      const { canRetry, ...words }: ErrorDescription & FailureWords = {
        ...describeError(query.error),
        ...own,
      };
      return <ErrorState {...words} onRetry={canRetry ? retry : undefined} />;
    }
    case 'empty':
      return <EmptyState title="这里还没有内容" {...empty} />;
  }
}
