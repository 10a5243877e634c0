import { type ApiError, isApiError } from '@/core/contract/callErrors';

/** The same request can succeed later: after a token refresh, a wait or an upgrade of the app. */
const TEMPORARY_STATUSES = [401, 408, 425, 426, 429];

/**
 * Whether the server has definitely rejected the request. After any other error, the same request may succeed later.
 */
export const isRejection = (error: unknown): error is ApiError =>
  isApiError(error) &&
  error.status >= 400 &&
  error.status < 500 &&
  !TEMPORARY_STATUSES.includes(error.status) &&
  // While an account deletion is pending, the server rejects writes. The same write can succeed after the user has
  // cancelled the deletion.
  error.code !== 'ACCOUNT_DELETION_PENDING';
