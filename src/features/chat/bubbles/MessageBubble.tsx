import { memo, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Surface, Text } from '@/ui/primitives';
import { spacing } from '@/ui/theme';
import { SafeMarkdown } from '../markdown/SafeMarkdown';

interface MessageBubbleProps {
  /** "user", or any other role for the assistant. */
  role: string;
  /** Markdown, if the assistant has written it. */
  text: string;
  /** More text is still arriving. */
  isPartial?: boolean;
  footer?: string;
  /** Shown between the text and the footer. */
  children?: ReactNode;
}

export const MessageBubble = memo(function MessageBubble({
  role,
  text,
  isPartial,
  footer,
  children,
}: MessageBubbleProps) {
  const isMine = role === 'user';
  return (
    <View style={[styles.row, { alignItems: isMine ? 'flex-end' : 'stretch' }]}>
      {isMine ? (
        <Surface level="surface3.cool" radius="card" style={styles.card}>
          <Text accessibilityLabel={`我说：${text}`}>{text}</Text>
        </Surface>
      ) : (
        <SafeMarkdown markdown={text} isPartial={isPartial} accessibilityPrefix="助理说：" />
      )}
      {children}
      {footer ? (
        <Text role="micro" tone="tertiary" tabular>
          {footer}
        </Text>
      ) : null}
    </View>
  );
});

const styles = StyleSheet.create({
  row: { gap: spacing[2], paddingHorizontal: spacing.pageMargin, paddingVertical: spacing[2] },
  card: { maxWidth: '86%', padding: spacing[3] },
});
