import { isApiError } from '@/core/operations';
import { isPeerProfileCompletionRequired } from '@/features/profile/completion';
import { describeUnsentError, describeValidationError } from '@/ui/state/describeError';

/** Why the server has not accepted a first message. */
interface FirstMessageFailure {
  /**
   * "uncertain": it may have been delivered, so only the same request can be retried. "incomplete": the user's profile
   * has to be completed first. "rejected": the user can change the text and send it again. "closed": the recipient
   * accepts no messages now.
   */
  kind: 'uncertain' | 'incomplete' | 'rejected' | 'closed';
  text: string;
}

export function firstMessageFailure(error: unknown): FirstMessageFailure {
  if (isPeerProfileCompletionRequired('peer', error)) {
    return { kind: 'incomplete', text: '请先补齐消息资料；完成后仍需你再次确认发送' };
  }
  const reason = describeUnsentError(error);
  if (reason) return { kind: 'rejected', text: reason };
  if (isApiError(error)) {
    const { status } = error;
    if ([403, 404, 409].includes(status)) return { kind: 'closed', text: '目前无法向这位用户发私信' };
    if (status === 422) {
      return { kind: 'rejected', text: describeValidationError(error) ?? '这条消息无法发送，请修改后重试' };
    }
  }
  return { kind: 'uncertain', text: '发送结果尚未确认，请用同一请求重试' };
}
