import { ApiError, TransportError } from '@/core/operations';
import { isCommentEditable, relativeTime } from './commentTimes';
import {
  type CommentWriteAction,
  commentWriteFailureToast,
  describeCommentWriteFailure,
} from './writeFailure';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const WRITTEN = '2026-03-01T23:30:00.000Z';
const written = Date.parse(WRITTEN);

test.each([
  [-HOUR, '刚刚'],
  [MINUTE - 1, '刚刚'],
  [MINUTE, '1 分钟前'],
  [HOUR - 1, '59 分钟前'],
  [24 * HOUR - 1, '23 小时前'],
  [24 * HOUR, '昨天'],
  [48 * HOUR, '2 天前'],
  [30 * 24 * HOUR, '2026-03-02'],
])('the age of a comment from %d ms ago: %s', (ago, age) => {
  expect(relativeTime(WRITTEN, written + ago)).toBe(age);
});

test.each([
  ['until the time that the server names', { createdAt: '', editableUntil: WRITTEN }, written],
  [
    'for 15 minutes if the server names none',
    { createdAt: WRITTEN, editableUntil: 'soon' },
    written + 15 * MINUTE,
  ],
])('a comment can be edited %s', (_, comment, end) => {
  expect(isCommentEditable(comment, end - 1)).toBe(true);
  expect(isCommentEditable(comment, end)).toBe(false);
});

const refused = (status: number, code = '', more: object = {}) => new ApiError({ status, code, ...more });
const expired = new ApiError({ status: 401, code: 'UNAUTHORIZED', isSessionExpired: true });
const invalid = (details: Record<string, unknown>) => refused(422, 'VALIDATION_ERROR', { details });

test.each<[unknown, CommentWriteAction, string]>([
  [new TransportError('timeout'), 'reply', '结果尚未确认，可使用原请求安全重试'],
  [refused(503, '', { requestId: 'r1' }), 'delete', '结果尚未确认，可使用原请求安全重试｜请求号 r1'],
  [refused(503, '', { neverSent: true }), 'reply', '没有发出去，服务暂时不可用，请稍后重试'],
  [refused(503, '', { neverSent: true }), 'delete', '服务暂时不可用，请稍后重试'],
  [new TransportError('network'), 'edit', '结果尚未确认，可使用原请求安全重试'],
  [refused(502), 'create', '评论服务暂不可用，请稍后再试'],
  [refused(403), 'create', '当前操作不可用'],
  [
    refused(403, 'COMMENT_BANNED'),
    'create',
    '当前账号暂不能发布评论；如需申诉，请前往「消息 > 新建 > 联系客服」',
  ],
  [refused(403, 'ACCOUNT_DELETION_PENDING'), 'create', '账号删除申请处理中，撤销申请后才能继续'],
  [refused(409, 'COMMENT_EDIT_WINDOW_CLOSED'), 'edit', '已超过可编辑时间，评论没有更改'],
  [refused(429, '', { retryAfterMs: 2500 }), 'create', '3 秒后可重试'],
  [refused(429, '', { retryAfterMs: 0 }), 'create', '1 秒后可重试'],
  [
    invalid({ fields: { body: ' ', parentId: ' 不存在 ' } }),
    'reply',
    '服务端未接受这条内容，请按下面的说明调整后重试（回复对象：不存在）',
  ],
  [invalid({ reasons: [7, '太长'] }), 'create', '服务端未接受这条内容，请按下面的说明调整后重试（太长）'],
  [expired, 'reply', '登录状态已失效，写好的内容已保留，请重新登录后再试'],
  [expired, 'delete', '登录状态已失效，请重新登录'],
  ['anything', 'create', '操作没有完成，请稍后再试'],
])('the message for %s after %s', (error, action, text) => {
  expect(commentWriteFailureToast(describeCommentWriteFailure(error, action))).toBe(text);
});

test('at most three notes are shown, each cut before its label is added', () => {
  const fields = { content: '长'.repeat(200), a: 'x', b: 'y', c: 'z' };
  const { fieldNotes } = describeCommentWriteFailure(invalid({ fields }), 'create');
  expect(fieldNotes).toEqual([`评论内容：${'长'.repeat(120)}`, 'a：x', 'b：y']);
});
