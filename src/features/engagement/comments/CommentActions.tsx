import { useState } from 'react';
import { View } from 'react-native';
import type { PageRef } from '@/core/content/pageRef';
import type { CommentReportReason, PublicComment } from '@/core/contract/records/engagement';
import { isRejection } from '@/core/operations';
import type { WithIdempotencyKey } from '@/core/operations/createIdempotencyKeys';
import { newIdempotencyKey } from '@/core/operations/idempotencyKey';
import { requestLogin } from '@/shell/session/requestLogin';
import { waitForOwnedModalDismissal } from '@/shell/share';
import { useAction } from '@/ui/form/useAction';
import { useIsMounted } from '@/ui/hooks';
import { DoubleTapGuard } from '@/ui/press/DoubleTapGuard';
import { Text } from '@/ui/primitives';
import { EyeOffIcon, FlagIcon, PencilIcon, TrashIcon } from '@/ui/primitives/icons';
import { BottomSheet } from '@/ui/sheets/BottomSheet';
import { SheetRow } from '@/ui/sheets/SheetRow';
import { spacing } from '@/ui/theme';
import { showToast } from '@/ui/toastStore';
import { CommentNotice, failureNotice } from './CommentNotice';
import { isCommentEditable } from './commentTimes';
import { blockCommentAuthor, deleteComment, reportComment, unblockCommentAuthor } from './commentWrites';
import type { CommentsAccess } from './useCommentsAccess';
import { describeCommentWriteFailure } from './writeFailure';
import { deleteEdit } from './writing';

const COMMENT_REPORT_OPTIONS: [CommentReportReason, string][] = [
  ['spam', '举报垃圾内容'],
  ['abuse', '举报辱骂攻击'],
  ['misinfo', '举报错误信息'],
  ['other', '举报其他问题'],
];
const UNDO_MS = 5000;

const AFTER_LEAVING = {
  delete: { failed: '评论没有删除', unclear: '评论删除结果尚未确认，请重新打开评论核对' },
  report: { failed: '举报没有提交', unclear: '举报结果尚未确认，请勿重复提交' },
  block: { failed: '没有屏蔽该作者', unclear: '屏蔽结果尚未确认，请重新打开评论核对' },
};

async function undoBlock(commentId: string, key = newIdempotencyKey()): Promise<void> {
  try {
    await unblockCommentAuthor(commentId, key);
  } catch (error) {
    const { message } = describeCommentWriteFailure(error, 'unblock');
    const retry = { label: '重试', onPress: () => undoBlock(commentId, key), isOnlyHere: true };
    showToast(message, isRejection(error) ? undefined : { durationMs: UNDO_MS, action: retry });
  }
}

interface CommentActionsProps {
  page: PageRef;
  comment: PublicComment;
  access: CommentsAccess;
  visible: boolean;
  onEdit: (comment: PublicComment) => void;
  onClose: () => void;
  onClosed: () => void;
}

/** Edits, deletes or reports a comment, or blocks its author. */
export function CommentActions({ visible, onClosed, ...actions }: CommentActionsProps) {
  const { comment, access, onClose } = actions;
  const isOwn = comment.author.id === access.userId;
  const title = isOwn ? '管理我的评论' : `管理 ${comment.author.displayName} 的评论`;
  return (
    <BottomSheet title={title} visible={visible} onClose={onClose} onClosed={onClosed}>
      <Actions {...actions} isOwn={isOwn} />
    </BottomSheet>
  );
}

type ActionsProps = Omit<CommentActionsProps, 'visible' | 'onClosed'> & { isOwn: boolean };

function Actions({ page, comment, access, onEdit, onClose, isOwn }: ActionsProps) {
  const [isConfirmingDelete, setIsConfirmingDelete] = useState(false);
  const { pending, error, run } = useAction();
  const [lastAction, setLastAction] = useState<keyof typeof AFTER_LEAVING>('delete');
  const isMounted = useIsMounted();

  const attempt = (
    action: keyof typeof AFTER_LEAVING,
    write: (withKey: WithIdempotencyKey) => Promise<void>,
  ) =>
    run(async (withKey) => {
      setLastAction(action);
      await write(withKey);
      // The sheet of another comment may be open by now.
      if (isMounted()) onClose();
    }, AFTER_LEAVING[action]);
  const failure = error ? describeCommentWriteFailure(error, lastAction) : null;
  const isUncertain = (action: typeof lastAction) =>
    lastAction === action && failure?.exactRetryAllowed === true;

  const remove = () =>
    attempt('delete', async (withKey) => {
      await withKey('delete', (key) => deleteComment(page, comment.id, key));
      deleteEdit(page, comment.id);
      showToast('评论已删除');
    });
  const report = (reason: CommentReportReason) => {
    if (access.userId === null) {
      onClose();
      // An iPhone would close the login page together with the sheet.
      waitForOwnedModalDismissal().then(() => requestLogin('登录后举报评论'));
      return;
    }
    attempt('report', async (withKey) => {
      const { accepted } = await withKey({ reason }, (key) => reportComment(comment.id, reason, key));
      if (accepted) showToast('举报已提交，我们会尽快查看');
    });
  };
  const block = () =>
    attempt('block', async (withKey) => {
      const { blocked } = await withKey('block', (key) => blockCommentAuthor(comment, key));
      if (!blocked) showToast('屏蔽状态已与服务器同步');
      else {
        showToast('已屏蔽该作者，双方评论将互相隐藏', {
          durationMs: UNDO_MS,
          action: { label: '撤销', onPress: () => undoBlock(comment.id), isOnlyHere: true },
        });
      }
    });

  return (
    <View accessibilityLabel="评论操作">
      {failure ? (
        <View style={{ paddingHorizontal: spacing.pageMargin, paddingBottom: spacing[2] }}>
          <CommentNotice {...failureNotice(failure)} />
        </View>
      ) : null}
      {isOwn ? (
        <>
          {access.writing === 'open' && isCommentEditable(comment) ? (
            <SheetRow
              icon={PencilIcon}
              label="编辑"
              accessibilityLabel="编辑我的评论"
              onPress={() => {
                onEdit(comment);
                onClose();
              }}
            />
          ) : null}
          {isConfirmingDelete ? (
            <SheetRow
              danger
              icon={TrashIcon}
              label={isUncertain('delete') ? '使用原请求重试删除' : '确认删除'}
              accessibilityLabel={isUncertain('delete') ? '使用原请求重试删除' : '确认删除评论'}
              disabled={pending}
              onPress={remove}
            />
          ) : (
            <SheetRow
              danger
              icon={TrashIcon}
              label="删除"
              accessibilityLabel="删除我的评论"
              onPress={() => setIsConfirmingDelete(true)}
            />
          )}
          {isConfirmingDelete ? <DoubleTapGuard /> : null}
        </>
      ) : (
        <>
          {COMMENT_REPORT_OPTIONS.map(([reason, label]) => (
            <SheetRow
              key={reason}
              icon={FlagIcon}
              label={label}
              disabled={pending}
              onPress={() => report(reason)}
            />
          ))}
          {access.canBlockAuthors ? (
            <SheetRow
              danger
              icon={EyeOffIcon}
              label={isUncertain('block') ? '使用原请求重试屏蔽' : '屏蔽该作者'}
              accessibilityLabel={isUncertain('block') ? '使用原请求重试屏蔽' : '屏蔽该评论作者'}
              disabled={pending}
              onPress={block}
            />
          ) : null}
          <Text role="caption" tone="secondary" style={{ padding: spacing.pageMargin }}>
            举报被接受不代表内容已删除；如需进一步联系，请前往「消息 &gt; 新建 &gt; 联系客服」。
          </Text>
        </>
      )}
      <SheetRow label="取消" accessibilityLabel="关闭评论操作" onPress={onClose} />
    </View>
  );
}
