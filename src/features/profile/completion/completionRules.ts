import { isBlank } from '@/core/contract/typedText';
import { isUniqueId } from '@/core/navigation/profileUrl';
import { isApiError } from '@/core/operations';
import { describeUnsentError } from '@/ui/state/describeError';

const MAX_DISPLAY_NAME_LENGTH = 80;
/** One character more than allowed, so that the user gets an error message for a long name. */
export const DISPLAY_NAME_FIELD_LENGTH = MAX_DISPLAY_NAME_LENGTH + 1;

export function displayNameProblem(name: string): string | null {
  if (isBlank(name)) return '请输入显示名称。';
  return name.length > MAX_DISPLAY_NAME_LENGTH ? '显示名称最多 80 个字符。' : null;
}

export const UNIQUE_ID_RULE = '唯一 ID 需为 7–30 位小写字母、数字或下划线，且首尾为字母或数字。';

export const uniqueIdProblem = (uniqueId: string): string | null =>
  isUniqueId(uniqueId) ? null : UNIQUE_ID_RULE;

/** Returns the message for a field that could not be saved or checked. */
export function fieldError(error: unknown, field: 'displayName' | 'uniqueId'): string {
  if (isApiError(error) && error.status === 401) return '登录状态已变化，请重新登录后继续。';
  const reason = describeUnsentError(error);
  if (reason) return reason;
  if (!isApiError(error)) return '网络状态不确定，已重新读取资料；请确认当前内容后再试。';
  const { status, code } = error;
  const isId = field === 'uniqueId';
  if (isId && (status === 409 || code === 'MESSAGING_PROFILE_CONFLICT')) {
    return '这个唯一 ID 已被占用，或账号仍在修改冷却期。';
  }
  if (status === 422 || code === 'VALIDATION_ERROR') {
    return isId ? '唯一 ID 格式不正确。' : '显示名称格式不正确。';
  }
  if (status === 429) return '操作太频繁，请稍后再试。';
  return '保存结果尚未确认，已重新读取资料；请稍后再试。';
}
