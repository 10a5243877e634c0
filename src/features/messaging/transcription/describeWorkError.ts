import { endingAfter } from '@/core/streams/replyEnding';
import { describeUnsentError } from '@/ui/state/describeError';

/** Why a paid task has failed. `work` names the task in the message. `fallback` is the message for unknown reasons. */
export function describeWorkError(error: unknown, work: string, fallback: string): string {
  if (endingAfter(error) === 'no-credits') return `余额不足，无法${work}`;
  return describeUnsentError(error) ?? fallback;
}
