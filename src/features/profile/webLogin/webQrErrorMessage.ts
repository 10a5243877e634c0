import { isApiError } from '@/core/operations';

const BY_STATUS: Record<number, string> = {
  401: '登录状态已失效，请重新登录后再扫描',
  403: '需要重新验证身份后才能批准',
  409: '这个网页登录请求已经处理过了',
  410: '这个网页登录二维码已过期，请在网页刷新后重试',
  429: '操作过于频繁，请稍后再试',
};

export function webQrErrorMessage(error: unknown, fallback: string): string {
  if (!isApiError(error)) return fallback;
  if (error.code === 'ACCOUNT_DELETION_PENDING') return '账号删除申请处理中';
  return BY_STATUS[error.status] ?? fallback;
}

/** Whether this web sign-in has been decided, has expired or does not exist. */
export const isRequestClosed = (error: unknown): boolean =>
  isApiError(error) && [404, 409, 410].includes(error.status);
