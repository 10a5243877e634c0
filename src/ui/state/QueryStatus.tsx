import { useQueryClient } from '@tanstack/react-query';
import type { ReactElement } from 'react';
import { restartPendingQueries } from '@/core/cache/restartPendingQueries';
import { describeError, type ErrorDescription, isExpectedError } from './describeError';
import { EmptyState, type EmptyStateProps, type StateAction } from './EmptyState';
import { ErrorState } from './ErrorState';
import { LoadingState } from './LoadingState';
import { OfflineState } from './OfflineState';
import { type ServerQuery, viewOf } from './serverQuery';
import { useBackgroundRetry } from './useBackgroundRetry';

export interface ErrorTexts extends Partial<ErrorDescription> {
  /** A button that leads to another page. */
  action?: StateAction;
}

/** A screen's own texts for the time in which it has no data to show. */
export interface StateTexts {
  /** The text for screen readers while loading, or a placeholder to show in that time. */
  loading?: string | ReactElement;
  /** `notice` is the line below cached data. */
  offline?: { title?: string; hint?: string; notice?: string };
  /** Replaces the general texts for all errors, or for some of them. */
  failed?: ErrorTexts | ((error: unknown) => ErrorTexts);
  empty?: Omit<EmptyStateProps, 'fullscreen'>;
}

interface QueryStatusProps extends StateTexts {
  query: ServerQuery;
  rows?: number;
  /** The text for screen readers while `loading` shows a placeholder. */
  label?: string;
}

/** Says why a query has no data to show, and retries when that may help. */
export function QueryStatus({ query, rows, label, loading, offline, failed, empty }: QueryStatusProps) {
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
          label={typeof loading === 'string' ? loading : label}
          rows={rows}
          onRetry={() => restartPendingQueries(queryClient)}
        >
          {typeof loading === 'string' ? undefined : loading}
        </LoadingState>
      );
    case 'offline':
      return <OfflineState title={offline?.title} hint={offline?.hint} onRetry={retry} />;
    case 'maintenance':
    case 'failed': {
      const general = describeError(error);
      const own = typeof failed === 'function' ? failed(error) : failed;
      const { canRetry, ...texts }: ErrorDescription & ErrorTexts = {
        ...general,
        ...own,
        // If a screen has one text for all errors, it does not say that this one is temporary. Use the general text.
        ...(state === 'maintenance' &&
          typeof failed === 'object' && { title: general.title, hint: general.hint }),
      };
      if (!canRetry && isExpectedError(error)) {
        const { title, hint, requestId, action } = texts;
        return <EmptyState title={title} hint={hint} requestId={requestId} action={action} />;
      }
      return <ErrorState {...texts} onRetry={canRetry ? retry : undefined} />;
    }
    default:
      return <EmptyState title="这里还没有内容" {...empty} />;
  }
}
