import {
  isApiError,
  isServerUnavailable,
  isTransportError,
  isUnreachable,
  mayHaveSucceeded,
} from '@/core/operations';
import { UNIQUE_ID_RULE } from '@/features/profile/completion/completionRules';
import type { FormError } from '@/ui/form';
import { describeValidationError } from '@/ui/state/describeError';

export const VERIFICATION_UNCLEAR = '邮箱可能已经验证，请重试确认。';
/** For an email whose request got no response. */
export const EMAIL_UNCLEAR = '邮件可能已经发送，请先检查邮箱；重试不会重复发送。';

export const HINTS: Record<string, string> = {
  INVALID_CREDENTIALS: '邮箱或密码不正确。',
  EMAIL_NOT_VERIFIED: '请先到邮箱完成验证。',
  ACCOUNT_DELETION_IN_PROGRESS: '该账号正在删除流程中，暂时无法登录。',
  ACCOUNT_LOCKED: '尝试次数过多，请稍后再试。',
  EMAIL_TAKEN: '这个邮箱已经注册。',
  REGISTER_UNIQUE_ID_TAKEN: '这个唯一 ID 已被占用。',
  REGISTER_UNIQUE_ID_INVALID: UNIQUE_ID_RULE,
  REGISTER_UNIQUE_ID_RESERVED: '这个唯一 ID 暂不可用。',
  REFERRAL_INVALID: '推荐码无效。',
  TOKEN_INVALID: '一次性凭证无效或已经过期。',
  RATE_LIMITED: '操作太频繁，请稍后再试。',
  VALIDATION_ERROR: '请检查填写内容。',
};

function hintFor(error: unknown): string {
  const known = isApiError(error) && (describeValidationError(error) ?? HINTS[error.code]);
  if (known) return known;
  if (isUnreachable(error)) return '请检查网络后重试。';
  if (isServerUnavailable(error)) return '服务暂时不可用，请稍后再试。';
  if (isApiError(error) || isTransportError(error)) return '服务返回了暂未识别的错误，请稍后再试。';
  // The server has accepted the sign-in, but the device could not store the session.
  return '本机安全存储暂时不可用，请稍后再试。';
}

export const UNCLEAR_TITLE = '结果不确定';

/**
 * Describes a failed request, with `title` above the reason. If it may have succeeded, `unclear` says what the user can
 * do.
 */
export const authError = (error: unknown, title: string, unclear?: string): FormError =>
  unclear && mayHaveSucceeded(error)
    ? { title: UNCLEAR_TITLE, hint: unclear, requestId: null }
    : { title, hint: hintFor(error), requestId: isApiError(error) ? error.requestId : null };
