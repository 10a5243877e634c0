import {
  type ApiError,
  isApiError,
  isServerUnavailable,
  isSessionExpired,
  isTransportError,
  wasNeverSent,
} from '@/core/operations';
import { describeUnsentError, describeUnsentText, fieldNotesOf } from '@/ui/state/describeError';

export type CommentWriteAction = 'create' | 'reply' | 'edit' | 'delete' | 'report' | 'block' | 'unblock';

export interface CommentWriteFailure {
  kind:
    | 'login-required'
    | 'forbidden'
    | 'not-found'
    | 'conflict'
    | 'validation'
    | 'rate-limited'
    /** The request may have succeeded. */
    | 'uncertain'
    | 'offline'
    | 'unavailable'
    | 'failed';
  message: string;
  /** The server's messages about single fields. */
  fieldNotes: string[];
  requestId: string | null;
  /** The same request can be sent again without a second effect. */
  exactRetryAllowed: boolean;
}

const MAX_NOTES = 3;
const FIELD_LABELS = new Map([
  ['body', '评论内容'],
  ['content', '评论内容'],
  ['displayName', '昵称'],
  ['parentId', '回复对象'],
  ['pageRef', '内容位置'],
  ['idempotencyKey', '请求标识'],
]);
const ACTIONS_WITH_TEXT: CommentWriteAction[] = ['create', 'reply', 'edit'];
const REPEATABLE: CommentWriteAction[] = ['create', 'reply', 'edit', 'delete', 'block', 'unblock'];

const notesOn = (error: unknown): string[] =>
  fieldNotesOf(error)
    .map(({ field, note }) => (field === null ? note : `${FIELD_LABELS.get(field) ?? field}：${note}`))
    .slice(0, MAX_NOTES);

function describeApiError(
  error: ApiError,
  hasNotes: boolean,
): [kind: Exclude<CommentWriteFailure['kind'], 'uncertain'>, message: string] {
  const { status, code, retryAfterMs } = error;
  switch (status) {
    case 401:
      return ['login-required', '登录状态已失效，请重新登录'];
    case 403:
      return [
        'forbidden',
        code === 'COMMENT_BANNED'
          ? '当前账号暂不能发布评论；如需申诉，请前往「消息 > 新建 > 联系客服」'
          : '当前操作不可用',
      ];
    case 404:
      return ['not-found', '评论或内容已不可见，请刷新后重试'];
    case 409:
      return [
        'conflict',
        code === 'COMMENT_EDIT_WINDOW_CLOSED'
          ? '已超过可编辑时间，评论没有更改'
          : '操作状态冲突，请刷新后核对',
      ];
    case 422:
      return [
        'validation',
        hasNotes ? '服务端未接受这条内容，请按下面的说明调整后重试' : '服务端未接受这条内容，可调整后重试',
      ];
    case 429:
      return [
        'rate-limited',
        retryAfterMs === null
          ? '操作太频繁，请稍后再试'
          : `${Math.max(1, Math.ceil(retryAfterMs / 1000))} 秒后可重试`,
      ];
    default:
      return status >= 500
        ? ['unavailable', '评论服务暂不可用，请稍后再试']
        : ['failed', '操作没有完成，请稍后再试'];
  }
}

/** Describes any error of a write to the user. */
export function describeCommentWriteFailure(error: unknown, action: CommentWriteAction): CommentWriteFailure {
  const requestId = isApiError(error) || isTransportError(error) ? error.requestId : null;
  const reason = isSessionExpired(error) ? null : describeUnsentError(error);
  if (reason) {
    const isInMaintenance = isServerUnavailable(error);
    const kind = wasNeverSent(error) && !isInMaintenance ? 'offline' : 'unavailable';
    const message = isInMaintenance && ACTIONS_WITH_TEXT.includes(action) ? `没有发出去，${reason}` : reason;
    return { kind, message, fieldNotes: [], requestId, exactRetryAllowed: false };
  }
  if (isTransportError(error) || (isApiError(error) && error.status === 503)) {
    const exactRetryAllowed = REPEATABLE.includes(action);
    const message = exactRetryAllowed
      ? '结果尚未确认，可使用原请求安全重试'
      : '结果尚未确认，已刷新列表核对，请勿重复提交';
    return { kind: 'uncertain', message, fieldNotes: [], requestId, exactRetryAllowed };
  }
  const fieldNotes = notesOn(error);
  const [kind, message] = isApiError(error)
    ? describeApiError(error, fieldNotes.length > 0)
    : (['failed', '操作没有完成，请稍后再试'] as const);
  // The user can send the text after signing in again.
  const keptTextMessage =
    ACTIONS_WITH_TEXT.includes(action) && isSessionExpired(error) ? describeUnsentText(error) : null;
  return { kind, message: keptTextMessage ?? message, fieldNotes, requestId, exactRetryAllowed: false };
}

export const requestIdLabel = (requestId: string) => `请求号 ${requestId}`;

/** The failure in one line, for a user who has closed the comments. */
export function commentWriteFailureToast({ message, fieldNotes, requestId }: CommentWriteFailure): string {
  const [note] = fieldNotes;
  return `${message}${note ? `（${note}）` : ''}${requestId ? `｜${requestIdLabel(requestId)}` : ''}`;
}
