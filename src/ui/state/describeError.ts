import { isRecord } from '@/core/isRecord';
import {
  ContractOnlyOperationError,
  isApiError,
  isServerUnavailable,
  isSessionExpired,
  isTransportError,
  isUnreachable,
  mayHaveSucceeded,
  wasNeverSent,
} from '@/core/operations';
import { PathNotAllowedError } from '@/core/operations/pathGuard';

export interface ErrorDescription {
  title: string;
  hint?: string;
  requestId: string | null;
  /** Whether the same request may succeed a little later. */
  canRetry: boolean;
}

/** For a server in maintenance. Screens continue by themselves afterwards. */
export const SERVER_IN_MAINTENANCE = { title: '服务暂时不可用', hint: '恢复后会自动刷新，不用一直等着。' };

/** For a write that was never sent. */
export const NOT_SENT = '网络不可用，检查网络后重试';

export const describeExpiredSession = (isTextKept: boolean): string =>
  isTextKept ? '登录状态已失效，写好的内容已保留，请重新登录后再试' : '登录状态已失效，请重新登录';

const BEING_DELETED = '账号删除申请处理中';

/**
 * The server rejects the writes of an account that is scheduled for deletion, and with them the search for notes, which
 * is a POST request.
 */
const isBeingDeleted = (error: unknown): boolean =>
  isApiError(error) && error.code === 'ACCOUNT_DELETION_PENDING';

/** Returns why a write cannot have happened. Null for errors that need the screen's own text. */
export function describeUnsentError(error: unknown): string | null {
  if (wasNeverSent(error)) return isServerUnavailable(error) ? '服务暂时不可用，请稍后重试' : NOT_SENT;
  if (isSessionExpired(error)) return describeExpiredSession(false);
  return isBeingDeleted(error) ? `${BEING_DELETED}，撤销申请后才能继续` : null;
}

/** Like `describeUnsentError`, for a text that the device keeps until it is sent. */
export const describeUnsentText = (error: unknown): string | null =>
  isSessionExpired(error) ? describeExpiredSession(true) : describeUnsentError(error);

/** An error that was caused by a missing network is no longer shown once the device is online again. */
export const isOutdatedError = (error: unknown, isOnline: boolean): boolean =>
  isOnline && wasNeverSent(error) && !isServerUnavailable(error);

const MAX_NOTE_LENGTH = 120;

const noteOf = (value: unknown): string | null =>
  typeof value === 'string' && value.trim() ? value.trim().slice(0, MAX_NOTE_LENGTH) : null;

/**
 * Returns the server's messages about single fields of a write, for example that a text is too long, and by how much.
 */
export function fieldNotesOf(error: unknown): { field: string | null; note: string }[] {
  if (!isApiError(error) || error.code !== 'VALIDATION_ERROR') return [];
  const { fields, reasons } = error.details ?? {};
  const found: [field: string | null, value: unknown][] = isRecord(fields)
    ? Object.entries(fields)
    : Array.isArray(reasons)
      ? reasons.map((reason) => [null, reason])
      : [];
  return found.flatMap(([field, value]) => {
    const note = noteOf(value);
    return note ? { field, note } : [];
  });
}

/**
 * Returns the first of these messages, or null. A form can pass the names of its fields on the screen: then messages about
 * other fields are ignored, and the name stands before the message.
 */
export function describeValidationError(
  error: unknown,
  fieldNames?: ReadonlyMap<string, string>,
): string | null {
  const [first] = fieldNotesOf(error).flatMap(({ field, note }) => {
    if (!fieldNames || field === null) return note;
    const name = fieldNames.get(field);
    return name ? `${name}：${note}` : [];
  });
  return first ?? null;
}

const UNCLEAR = '结果不确定，请核对后再试';

/**
 * Describes a failed write in one line. `failed` is the text for a rejected one, and `unclear` for a lost response: the
 * write may have succeeded.
 */
export const describeWriteError = (error: unknown, failed: string, unclear = UNCLEAR): string =>
  describeUnsentError(error) ?? (mayHaveSucceeded(error) ? unclear : failed);

/** This is no fault: the content does not exist, or not for this user. */
export const isExpectedError = (error: unknown): boolean =>
  isBeingDeleted(error) ||
  error instanceof PathNotAllowedError ||
  (isApiError(error) && [401, 404, 410].includes(error.status));

const NOT_FOUND = { title: '内容不存在', hint: '它可能已下架或链接有误。' };

/** Describes a failed query in words that fit every screen. */
export function describeError(error: unknown): ErrorDescription {
  if (error instanceof ContractOnlyOperationError) {
    const hint = '正在开发中，开放后会在这里出现。';
    return { title: '这项功能尚未开放', hint, requestId: null, canRetry: false };
  }
  const requestId = isApiError(error) || isTransportError(error) ? error.requestId : null;
  if (isUnreachable(error))
    return { title: '网络不可用', hint: '检查网络后重试。', requestId, canRetry: true };
  if (isServerUnavailable(error)) return { ...SERVER_IN_MAINTENANCE, requestId, canRetry: true };
  // The ID in the link is not allowed in a request's path.
  if (error instanceof PathNotAllowedError) return { ...NOT_FOUND, requestId, canRetry: false };
  if (!isApiError(error)) return { title: '出了点问题', requestId, canRetry: true };
  if (isBeingDeleted(error)) {
    return { title: BEING_DELETED, hint: '撤销申请后才能继续。', requestId, canRetry: false };
  }
  switch (error.status) {
    case 401:
      return { title: '请先登录', requestId, canRetry: false };
    case 404:
      return { ...NOT_FOUND, requestId, canRetry: false };
    case 410:
      return { title: '内容已失效', requestId, canRetry: false };
    case 429:
      return { title: '请求过于频繁', hint: '稍后再试。', requestId, canRetry: true };
    default:
      return { title: '出了点问题', requestId, canRetry: error.status >= 500 };
  }
}
