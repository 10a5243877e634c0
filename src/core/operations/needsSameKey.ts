import type { ApiError } from '@/core/contract/callErrors';
import { isRejection } from './isRejection';

/** The writer has something to do elsewhere first. Then the same request goes on. */
const waitsForItsPerson = ({ status, code, operationId }: ApiError) =>
  code === 'MESSAGING_UNIQUE_ID_REQUIRED' || (operationId === 'createNotesAskAiDraft' && status === 409);

/**
 * Whether a request that has failed so has the same idempotency key at its next try: it does until the server has given
 * a definite answer. After a no the next try is another request, or whoever has topped up their credits meanwhile would
 * get the old answer again.
 */
export const needsSameKey = (error: unknown): boolean => !isRejection(error) || waitsForItsPerson(error);
