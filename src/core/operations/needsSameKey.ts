import type { ApiError } from '@/core/contract/callErrors';
import { isRejection } from './isRejection';

/** The user has to do something else first, and then retries the same request. */
const waitsForUser = ({ status, code, operationId }: ApiError) =>
  code === 'MESSAGING_UNIQUE_ID_REQUIRED' || (operationId === 'createNotesAskAiDraft' && status === 409);

/**
 * Whether a retry after this error has to use the same idempotency key: yes, until the server has given a definite
 * response. After a rejection the retry is a new request. With the old key, a user who has bought credits meanwhile
 * would get the old rejection again.
 */
export const needsSameKey = (error: unknown): boolean => !isRejection(error) || waitsForUser(error);
