import { useEffect, useEffectEvent } from 'react';
import { StyleSheet, View } from 'react-native';
import type { PageRef } from '@/core/content/pageRef';
import type { PublicComment } from '@/core/contract/records/engagement';
import { Pressable44, Text } from '@/ui/primitives';
import { spacing, useTheme } from '@/ui/theme';
import { COMMENT_TEXT_INDENT, CommentRow, type CommentRowProps, ReplyRow } from './CommentRow';
import { useCommentReplies } from './commentLists';
import { removePublished } from './writing';

interface LinkProps {
  text: string;
  label: string;
  disabled?: boolean;
  onPress: () => void;
}

function Link({ text, label, disabled = false, onPress }: LinkProps) {
  return (
    <Pressable44 accessibilityLabel={label} disabled={disabled} hitSlop={LINK_SLOP} onPress={onPress}>
      <Text role="caption" tone={disabled ? 'secondary' : 'link'}>
        {text}
      </Text>
    </Pressable44>
  );
}

type ThreadProps = CommentRowProps & {
  page: PageRef;
  expanded: boolean;
  onToggleExpanded: (comment: PublicComment, open: boolean) => void;
};

export function CommentThread({ page, expanded, onToggleExpanded, ...row }: ThreadProps) {
  const { colors } = useTheme();
  const { comment } = row;
  const { replyCount } = comment;
  const hasReplies = comment.status === 'visible' && (replyCount > 0 || expanded);
  return (
    <View style={styles.thread}>
      {/* The list reuses rows. A closing sheet returns the focus to the row that opened it, and the list scrolls there: without the key, that row could show another comment by then. */}
      <CommentRow key={comment.id} {...row} />
      {hasReplies ? (
        <View style={[styles.replies, { borderColor: colors['border.hairline'] }]}>
          {expanded ? (
            <Replies key={comment.id} {...row} page={page} onClose={() => onToggleExpanded(comment, false)} />
          ) : (
            <View style={styles.links}>
              <Link
                text={`— 展开 ${replyCount} 条回复`}
                label={`展开 ${replyCount} 条回复`}
                onPress={() => onToggleExpanded(comment, true)}
              />
            </View>
          )}
        </View>
      ) : null}
    </View>
  );
}

function Replies({
  page,
  comment,
  now,
  currentUserId,
  onOpenActions,
  onClose,
}: CommentRowProps & { page: PageRef; onClose: () => void }) {
  const { query, replies } = useCommentReplies(comment.id);
  const isLoadingMore = query.isFetchingNextPage;
  const follow = useEffectEvent(() => removePublished(page, replies, comment.id));
  useEffect(() => {
    if (!query.isFetching) follow();
  }, [query.isFetching]);
  return (
    <>
      {replies.map((reply) => (
        <ReplyRow
          key={reply.id}
          reply={reply}
          now={now}
          currentUserId={currentUserId}
          onOpenActions={onOpenActions}
        />
      ))}
      {query.data === undefined && !query.isError ? (
        <Text role="caption" tone="secondary">
          正在加载回复…
        </Text>
      ) : null}
      <View style={styles.links}>
        {query.isError && !isLoadingMore ? (
          <Link
            text="回复加载失败，点此重试"
            label="回复加载失败，重试"
            onPress={() => (query.isFetchNextPageError ? query.fetchNextPage() : query.refetch())}
          />
        ) : query.hasNextPage ? (
          <Link
            text={isLoadingMore ? '正在加载…' : '展开更多'}
            label="展开更多回复"
            disabled={isLoadingMore}
            onPress={() => query.fetchNextPage()}
          />
        ) : null}
        <Link text="收起" label="收起回复" onPress={onClose} />
      </View>
    </>
  );
}

const LINK_SLOP = { top: 15, bottom: 15, left: 8, right: 8 };

const styles = StyleSheet.create({
  thread: { gap: spacing[3], paddingVertical: spacing[3], paddingHorizontal: spacing.pageMargin },
  // The line starts at the middle of the author's avatar.
  replies: { marginLeft: 14, paddingLeft: COMMENT_TEXT_INDENT - 15, borderLeftWidth: 1, gap: spacing[4] },
  links: { flexDirection: 'row', gap: spacing[6] },
});
