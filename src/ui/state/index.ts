export { ActionButton, type ActionButtonProps } from './ActionButton';
export { describeError, type ErrorDescription } from './describeError';
export { EmptyState, type EmptyStateProps, type StateAction } from './EmptyState';
export { ErrorState, type ErrorStateProps } from './ErrorState';
export { LoadingState } from './LoadingState';
export { OfflineBanner } from './OfflineBanner';
export { RefreshNotice } from './RefreshNotice';
export { ServerView } from './ServerView';
export { type ServerPages, type ServerQuery, type ServerState, viewOf } from './serverQuery';
