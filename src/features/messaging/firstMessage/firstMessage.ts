import { isApiError } from '@/core/operations';
import { isPeerProfileCompletionRequired } from '@/features/profile/completion';
import { describeUnsentError, describeValidationError } from '@/ui/state/describeError';

/** What became of a first message that the server has not taken. */
interface FirstMessageFailure {
  /**
   * "uncertain": it may have arrived, and only the same request again is safe. "incomplete": it waits until
   * the writer's profile is complete. "refused": another text may do. "closed": nobody can write to that
   * person now.
   */
  kind: 'uncertain' | 'incomplete' | 'refused' | 'closed';
  text: string;
}

export function firstMessageFailure(error: unknown): FirstMessageFailure {
  if (isPeerProfileCompletionRequired('peer', error)) {
    return { kind: 'incomplete', text: '请先补齐消息资料；完成后仍需你再次确认发送' };
  }
  const reason = describeUnsentError(error);
  if (reason) return { kind: 'refused', text: reason };
  if (isApiError(error)) {
    const { status } = error;
    if ([403, 404, 409].includes(status)) return { kind: 'closed', text: '目前无法向这位用户发私信' };
    if (status === 422) {
      return { kind: 'refused', text: describeValidationError(error) ?? '这条消息无法发送，请修改后重试' };
    }
  }
  return { kind: 'uncertain', text: '发送结果尚未确认，请用同一请求重试' };
}
