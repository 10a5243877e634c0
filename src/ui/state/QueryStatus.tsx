import { useQueryClient } from '@tanstack/react-query';
import type { ReactElement } from 'react';
import { restartPendingQueries } from '@/core/cache/restartPendingQueries';
import { describeError, type ErrorDescription, isPlainNo } from './describeError';
import { EmptyState, type EmptyStateProps, type StateAction } from './EmptyState';
import { ErrorState } from './ErrorState';
import { LoadingState } from './LoadingState';
import { OfflineState } from './OfflineState';
import { type ServerQuery, viewOf } from './serverQuery';
import { useBackgroundRetry } from './useBackgroundRetry';

export interface FailureWords extends Partial<ErrorDescription> {
  /** Where else to go. */
  action?: StateAction;
}

/** What a screen says in its own words while it has nothing to show. */
export interface StateWords {
  /** What is heard while it loads, or what is drawn in that time. */
  loading?: string | ReactElement;
  /** `notice` is the line under what was read before. */
  offline?: { title?: string; hint?: string; notice?: string };
  /** Takes the place of the words for every failure, or of some of them. */
  failed?: FailureWords | ((error: unknown) => FailureWords);
  empty?: Omit<EmptyStateProps, 'fullscreen'>;
}

interface InsteadOfDataProps extends StateWords {
  query: ServerQuery;
  /** How many bars stand for what loads. */
  rows?: number;
}

/** Says why there is nothing to show of a read, and goes on by itself as soon as that may help. */
export function QueryStatus({ query, rows, loading, offline, failed, empty }: InsteadOfDataProps) {
  const queryClient = useQueryClient();
  const { shown, show } = useBackgroundRetry(query, viewOf(query, true));
  const { state, error } = shown;
  const retry = () => {
    show();
    query.refetch();
  };
  switch (state) {
    case 'loading':
      return (
        <LoadingState
          label={typeof loading === 'string' ? loading : undefined}
          rows={rows}
          onRetry={() => restartPendingQueries(queryClient)}
        >
          {typeof loading === 'string' ? undefined : loading}
        </LoadingState>
      );
    case 'offline':
      return <OfflineState title={offline?.title} hint={offline?.hint} onRetry={retry} />;
    case 'away':
    case 'failed': {
      const general = describeError(error);
      const own = typeof failed === 'function' ? failed(error) : failed;
      const { canRetry, ...words }: ErrorDescription & FailureWords = {
        ...general,
        ...own,
        // Words for just any failure would hide that this one passes by itself.
        ...(state === 'away' && typeof failed === 'object' && { title: general.title, hint: general.hint }),
      };
      if (!canRetry && isPlainNo(error)) {
        const { title, hint, requestId, action } = words;
        return <EmptyState title={title} hint={hint} requestId={requestId} action={action} />;
      }
      return <ErrorState {...words} onRetry={canRetry ? retry : undefined} />;
    }
    default:
      return <EmptyState title="这里还没有内容" {...empty} />;
  }
}
