import { endingAfter } from '@/core/streams/replyEnding';
import { describeWriteError } from '@/ui/state/describeError';

/**
 * Why a paid task has no result. `work` names the task in the message about missing credits. `failed` is the text for a
 * rejected request, and `unclear` for a lost response: the server may have finished the task.
 */
export function describeWorkError(error: unknown, work: string, failed: string, unclear = failed): string {
  if (endingAfter(error) === 'no-credits') return `余额不足，无法${work}`;
  return describeWriteError(error, failed, unclear);
}
