import { hasNeverLeft, isApiError } from '@/core/operations';
import { NOT_SENT } from '@/ui/state/describeError';

/** Why `work` that costs credits was not done; `otherwise` when nobody knows. */
export function whyFailed(error: unknown, work: string, otherwise: string): string {
  if (hasNeverLeft(error)) return NOT_SENT;
  return isApiError(error) && error.status === 402 ? `积分不足，无法${work}` : otherwise;
}
