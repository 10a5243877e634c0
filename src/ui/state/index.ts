export { ActionButton, type ActionButtonProps } from './ActionButton';
export { EmptyState, type EmptyStateProps, type StateAction } from './EmptyState';
export { ErrorState, type ErrorStateProps } from './ErrorState';
export { LoadingState, LongWait } from './LoadingState';
export { OfflineBanner } from './OfflineBanner';
export type { ErrorTexts } from './QueryStatus';
export { QueryStatus } from './QueryStatus';
export { RefreshNotice } from './RefreshNotice';
export { ServerView } from './ServerView';
