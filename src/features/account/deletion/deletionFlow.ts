import type { AccountDeletionRequest } from '@/core/contract/records/account';
import { isApiError } from '@/core/operations';

export type DeletionStep =
  | 'review-impact'
  | 'reauth-required'
  | 'confirming'
  /** The request can still be cancelled. */
  | 'submitted'
  | 'processing'
  | 'completed';

export interface DeletionError {
  code: string;
  message: string;
}

/** The state of this screen. The server's deletion request is in the query cache. */
export interface DeletionState {
  step: DeletionStep;
  confirmText: string;
  error: DeletionError | null;
}

export const initialDeletionState: DeletionState = { step: 'review-impact', confirmText: '', error: null };

export type DeletionAction =
  | { type: 'reauth' | 'proceed' | 'submit' | 'decided' }
  | { type: 'confirm-text'; value: string }
  | { type: 'failed'; error: DeletionError };

const STEP_OF_REQUEST: Record<string, DeletionStep | undefined> = {
  pending: 'submitted',
  processing: 'processing',
  completed: 'completed',
};

/** Returns null when there is no request, or when it was cancelled: the user may start a new one. */
export const stepForRequest = (
  request: Pick<AccountDeletionRequest, 'status'> | null | undefined,
): DeletionStep | null => (request && STEP_OF_REQUEST[request.status]) ?? null;

export const canSubmit = ({ step, confirmText }: DeletionState): boolean =>
  step === 'confirming' && confirmText.trim() === '删除';

export function deletionReducer(state: DeletionState, action: DeletionAction): DeletionState {
  const advance = (from: DeletionStep, step: DeletionStep) =>
    state.step === from ? { ...state, step, error: null } : state;
  switch (action.type) {
    case 'reauth':
      return advance('review-impact', 'reauth-required');
    case 'proceed':
      return advance('reauth-required', 'confirming');
    case 'submit':
      return { ...state, error: null };
    case 'decided':
      return initialDeletionState;
    case 'confirm-text':
      return { ...state, confirmText: action.value };
    case 'failed': {
      const needsIdentityCheck = action.error.code === 'REAUTHENTICATION_REQUIRED';
      return { ...state, step: needsIdentityCheck ? 'reauth-required' : state.step, error: action.error };
    }
  }
}

export const DELETION_ERROR_COPY: Record<string, string> = {
  REAUTHENTICATION_REQUIRED: '密码不正确，请重新输入',
  ACCOUNT_LOCKED: '账号暂时锁定，请稍后再试',
  ACCOUNT_DELETION_IN_PROGRESS: '删除已在处理中，无法撤销',
  ACCOUNT_DELETION_PENDING: '账号删除申请处理中',
};

export function toDeletionError(error: unknown): DeletionError {
  if (!isApiError(error)) return { code: 'TRANSPORT', message: '网络异常，请稍后再试' };
  const { code } = error;
  return { code, message: DELETION_ERROR_COPY[code] ?? '操作未完成，请稍后再试' };
}

export const deletionImpactLines = (): readonly string[] => [
  '· 14 天宽限期内可随时撤销',
  '· 宽限期内所有写操作会被拒绝（底部会显示提示）',
  '· 摘录与笔记只能在申请前导出：宽限期内不能新建导出，也不能下载已有的导出',
  '· 到期后对话、私信、笔记、钱包余额永久删除',
  '· 财务账本与审核证据按法定期限匿名化保留，不可回连',
];
