import { endingAfter } from '@/core/streams/replyEnding';
import { describeUnsentError } from '@/ui/state/describeError';

/** Why `work` that costs credits was not done; `otherwise` when nobody knows. */
export function describeWorkError(error: unknown, work: string, otherwise: string): string {
  if (endingAfter(error) === 'no-credits') return `余额不足，无法${work}`;
  return describeUnsentError(error) ?? otherwise;
}
