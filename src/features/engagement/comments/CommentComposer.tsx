import { useEffect, useRef, useState } from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';
import { useStore } from 'zustand';
import type { PageRef } from '@/core/content/pageRef';
import type { PublicComment } from '@/core/contract/records/engagement';
import { requestLogin } from '@/shell/session/requestLogin';
import { TextArea, TextLink, useSingleAction } from '@/ui/form';
import { Pressable44, Text } from '@/ui/primitives';
import { ActionButton } from '@/ui/state';
import { spacing } from '@/ui/theme';
import { showToast } from '@/ui/toastStore';
import { CommentNotice, failureNotice, type Notice } from './CommentNotice';
import {
  type CommentWriteAction,
  commentWriteFailureToast,
  describeCommentWriteFailure,
} from './writeFailure';
import { leaveComment, sendWriting, type Writing, writeText, writingIn, writingStore } from './writingStore';

const ASK_LOGIN = '登录后参与评论';

const actionOf = ({ about }: Writing): CommentWriteAction => about?.kind ?? 'create';

/** For whoever has closed the comments before the answer came. */
function publishedToast(action: CommentWriteAction, { status }: PublicComment): string {
  if (action === 'edit') return '评论已更新';
  const what = action === 'reply' ? '回复' : '评论';
  return status === 'pending' ? `${what}已提交，审核后可见` : `${what}已发布`;
}

interface CommentComposerProps {
  page: PageRef;
  /** Tells what came of a comment or an answer; null when the list shows it by itself. */
  onPublished: (comment: PublicComment, parentId: string | null) => Notice | null;
}

/** Where a comment, an answer or a change is written. */
export function CommentComposer({ page, onPublished }: CommentComposerProps) {
  const writing = useStore(writingStore, (writings) => writingIn(writings, page));
  const { text, about } = writing;
  const [notice, setNotice] = useState<Notice | null>(null);
  const { pending, run } = useSingleAction();
  const input = useRef<TextInput>(null);
  const isHere = useRef(true);
  useEffect(() => {
    isHere.current = true;
    return () => {
      isHere.current = false;
    };
  }, []);

  const aboutId = about?.comment.id;
  useEffect(() => {
    if (!aboutId) return;
    setNotice(null);
    input.current?.focus();
  }, [aboutId]);

  const send = () =>
    run(async () => {
      const action = actionOf(writing);
      setNotice(null);
      try {
        const sent = await sendWriting(page);
        if (!isHere.current || action === 'edit') showToast(publishedToast(action, sent));
        else setNotice(onPublished(sent, about?.comment.id ?? null));
      } catch (error) {
        const failure = describeCommentWriteFailure(error, action);
        if (!isHere.current) {
          showToast(commentWriteFailureToast(failure));
          return;
        }
        if (failure.kind === 'login-required') requestLogin(ASK_LOGIN);
        const retry = failure.exactRetryAllowed
          ? { label: '使用原请求安全重试', onPress: () => send() }
          : undefined;
        setNotice(failureNotice(failure, retry));
      }
    });

  const name = about?.comment.author.displayName;
  const label = about?.kind === 'reply' ? `回复 ${name}` : about ? '编辑我的评论' : '写评论';
  return (
    <>
      {notice ? (
        <CommentNotice
          {...notice}
          action={
            notice.action && {
              label: notice.action.label,
              onPress() {
                setNotice(null);
                notice.action?.onPress();
              },
            }
          }
        />
      ) : null}
      {about ? (
        <View style={styles.row}>
          <Text role="caption" tone="secondary" numberOfLines={1} style={styles.grows}>
            {label}
          </Text>
          <Pressable44
            accessibilityLabel="取消回复或编辑"
            hitSlop={CANCEL_SLOP}
            onPress={() => {
              leaveComment(page);
              setNotice(null);
            }}
          >
            <Text role="caption" tone="link">
              取消
            </Text>
          </Pressable44>
        </View>
      ) : null}
      <View style={[styles.row, styles.atEnd]}>
        <View style={styles.grows}>
          <TextArea
            ref={input}
            label={label}
            placeholder={about?.kind === 'reply' ? `回复 ${name}…` : '写评论…'}
            value={text}
            minHeight={44}
            maxHeight={120}
            onChangeText={(next) => {
              writeText(page, next);
              setNotice(null);
            }}
          />
        </View>
        <ActionButton
          label={pending ? '发送中' : '发送'}
          accessibilityLabel="发送评论"
          disabled={pending || !text.trim()}
          onPress={send}
          style={styles.send}
        />
      </View>
    </>
  );
}

export function AskToSignIn() {
  return <TextLink label="登录后评论" onPress={() => requestLogin(ASK_LOGIN)} />;
}

const CANCEL_SLOP = { top: 14, bottom: 14, left: 12, right: 12 };

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing[2] },
  atEnd: { alignItems: 'flex-end' },
  grows: { flex: 1, minWidth: 0 },
  // In the middle of a field of one line.
  send: { marginBottom: spacing[1] },
});
