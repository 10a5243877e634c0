import { type ApiError, isApiError } from '@/core/contract/callErrors';

/** Refused for now: an access token to renew, a timeout, a request that came too early or too often, an old app. */
const PASSING_STATUSES = [401, 408, 425, 426, 429];

/** Whether the server has understood the request and will not do it. Anything else may go well another time. */
export const isRejection = (error: unknown): error is ApiError =>
  isApiError(error) &&
  error.status >= 400 &&
  error.status < 500 &&
  !PASSING_STATUSES.includes(error.status) &&
  // The deletion can be taken back.
  error.code !== 'ACCOUNT_DELETION_PENDING';
