import { isApiError, mayHaveSucceeded, wasNeverSent } from '@/core/contract/callErrors';
import type { ChatSendState } from './chatSend';

/**
 * How a reply that costs credits has ended. "refused": the assistant declined to answer. "failed": the server rejected
 * the question or reported a failure. "uncertain": the server may have finished and charged the reply. "unsent" and
 * "no-credits": nothing was started.
 */
export type ReplyEnding = 'whole' | 'refused' | 'no-credits' | 'unsent' | 'failed' | 'stopped' | 'uncertain';

/** Returns how a reply that is not streamed has ended, from the error of its request. */
export function endingAfter(error: unknown): ReplyEnding {
  if (wasNeverSent(error)) return 'unsent';
  if (mayHaveSucceeded(error)) return 'uncertain';
  return isApiError(error) && error.status === 402 ? 'no-credits' : 'failed';
}

/** Returns how a streamed reply has ended, and null while it is in progress. */
export function endingOf({
  status,
  errorStatus,
  streamError,
}: Pick<ChatSendState, 'status' | 'errorStatus' | 'streamError'>): ReplyEnding | null {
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
      return wasNeverSent(streamError) ? 'unsent' : 'uncertain';
  }
}
