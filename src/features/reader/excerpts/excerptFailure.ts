import { isApiError, isTransportError } from '@/core/operations';
import { describeUnsentError } from '@/ui/state/describeError';

/** What a failed save means for the selection. */
export interface ExcerptFailure {
  message: string | null;
  /**
   * "keep": the user can try again. "drop": this selection can never be saved. "reload": nothing in this text can be
   * saved until it is loaded again. "sign-in": the user has to sign in.
   */
  next: 'keep' | 'drop' | 'reload' | 'sign-in';
}

const SOURCE_CHANGED = ['SOURCE_REVISION_CHANGED', 'SOURCE_RECALLED'];
const SELECTION_REJECTED = ['SELECTION_NOT_IN_SOURCE', 'SELECTION_AMBIGUOUS', 'SELECTION_ANCHOR_MISMATCH'];

export const SOURCE_CHANGED_FAILURE: ExcerptFailure = {
  message: '来源已更新，请重新选择后再摘录',
  next: 'reload',
};
const UNCERTAIN: ExcerptFailure = { message: '保存结果尚未确认，请重试核对', next: 'keep' };

export function excerptFailure(error: unknown): ExcerptFailure {
  if (isApiError(error) && error.status === 401) return { message: null, next: 'sign-in' };
  const reason = describeUnsentError(error);
  if (reason) return { message: reason, next: 'keep' };
  if (isTransportError(error)) return UNCERTAIN;
  if (!isApiError(error)) return { message: '摘录暂时保存不了，请稍后再试', next: 'keep' };
  const { status, code } = error;
  if (status === 409) {
    if (SOURCE_CHANGED.includes(code)) return SOURCE_CHANGED_FAILURE;
    return { message: '摘录状态已变化，请重新选择后再试', next: 'drop' };
  }
  if (code === 'SELECTION_TOO_LONG') return { message: '选中的文字太长，请缩短后再摘录', next: 'keep' };
  if (status === 422 && SELECTION_REJECTED.includes(code)) {
    return { message: '选区无法核对，请重新选择后再摘录', next: 'drop' };
  }
  if (status === 403) return { message: '当前账号无法保存此来源的摘录', next: 'keep' };
  if (status === 429) return { message: '请求较多，请稍后再试', next: 'keep' };
  if ([502, 503, 504].includes(status)) return UNCERTAIN;
  return { message: `摘录暂时保存不了，请稍后再试${code && `（${code}）`}`, next: 'keep' };
}
