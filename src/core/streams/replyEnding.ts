import { isApiError, mayHaveSucceeded, wasNeverSent } from '@/core/contract/callErrors';
import type { ChatSendState } from './chatSend';

/**
 * How a reply that costs credits has ended. "refused" is the assistant's own no, "failed" a definite failure,
 * "uncertain" says that it may have been written, and paid, all the same. After "unsent" and "no-credits"
 * nothing has begun.
 */
export type ReplyEnding = 'whole' | 'refused' | 'no-credits' | 'unsent' | 'failed' | 'stopped' | 'uncertain';

/** How it has ended for a reply that comes in one piece, or does not come at all. */
export function endingAfter(error: unknown): ReplyEnding {
  if (wasNeverSent(error)) return 'unsent';
  if (mayHaveSucceeded(error)) return 'uncertain';
  return isApiError(error) && error.status === 402 ? 'no-credits' : 'failed';
}

/** How a streamed reply has ended; null while it is under way. */
export function endingOf({
  status,
  errorStatus,
  lineError,
}: Pick<ChatSendState, 'status' | 'errorStatus' | 'lineError'>): ReplyEnding | null {
  switch (status) {
    case 'idle':
    case 'sending':
    case 'streaming':
      return null;
    case 'done':
      return 'whole';
    case 'refused':
      return 'refused';
    case 'aborted':
      return 'stopped';
    case 'error':
      return errorStatus === 402 ? 'no-credits' : 'failed';
    case 'uncertain':
      return wasNeverSent(lineError) ? 'unsent' : 'uncertain';
  }
}
