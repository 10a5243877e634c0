import { isApiError } from '@/core/operations';

/** What the lists and pages of the contents tab say in words of their own when they cannot be read. */
export function contentFailure(error: unknown): { title?: string; hint?: string } {
  if (!isApiError(error)) return {};
  if (error.status === 401) return { hint: '登录后即可继续阅读。' };
  return error.status === 503 ? { title: '目录暂不可用', hint: '上游暂时没有可用快照。' } : {};
}
