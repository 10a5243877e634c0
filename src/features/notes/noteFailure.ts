import { isApiError } from '@/core/operations';

/** Error texts that are specific to notes. An empty result means the usual ones. */
export function noteFailure(error: unknown): { title?: string; hint?: string; canRetry?: boolean } {
  if (!isApiError(error)) return {};
  if (error.status === 404) return { hint: undefined };
  return error.status === 409 ? { title: '内容已被改动', hint: '刷新后重试。', canRetry: true } : {};
}
