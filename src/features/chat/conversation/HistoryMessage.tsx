import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';
import type { AiMessage } from '@/core/contract/records/assistant';
import { isUnderWay } from '@/core/streams/chatSend';
import { type ChatSend, NO_REPLY } from '@/core/streams/createChatSend';
import { Pressable44, Text } from '@/ui/primitives';
import { copyText } from '@/ui/settings/copyText';
import { spacing } from '@/ui/theme';
import { MessageBubble } from '../bubbles/MessageBubble';
import { SourceCard } from '../bubbles/SourceCard';
import { replyOf } from './turns';

interface HistoryMessageProps {
  id: string;
  /** Missing while only the stream knows it. */
  message?: AiMessage;
  store?: ChatSend['store'];
  /** Missing while nothing can be asked. */
  onRegenerate?: (id: string) => void;
}

/** A message of the conversation. A reply that still grows draws itself, and not the list around it. */
export const HistoryMessage = memo(function HistoryMessage({
  id,
  message,
  store = NO_REPLY,
  onRegenerate,
}: HistoryMessageProps) {
  const state = useStore(store);
  const { role, content, creditsConsumed, ragSources } = message ?? replyOf(state);
  const footer = creditsConsumed === null ? undefined : `本条约 ${creditsConsumed} 积分`;
  if (role === 'user') return <MessageBubble role="user" text={content} footer={footer} />;
  const isGrowing = !message && (isUnderWay(state) || content === '');
  /** Whether the server has it as it is. */
  const isWhole = !!message || state.status === 'done';
  return (
    <MessageBubble
      role="assistant"
      text={content || '正在生成'}
      isPartial={!isWhole}
      footer={isGrowing ? ' ' : footer}
    >
      <SourceCard sources={ragSources} />
      {/* Its place is kept from the beginning, so that nothing moves when the reply has ended. */}
      <View style={[styles.actions, isGrowing && styles.hidden]} aria-hidden={isGrowing}>
        <TextAction
          label="复制"
          of="复制这条回复"
          onPress={isGrowing ? undefined : () => copyText(content)}
        />
        <TextAction
          label="重新生成"
          of="重新生成这条回复"
          onPress={isWhole && onRegenerate ? () => onRegenerate(id) : undefined}
        />
      </View>
    </MessageBubble>
  );
});

function TextAction({ label, of, onPress }: { label: string; of: string; onPress?: () => void }) {
  return (
    <Pressable44 accessibilityLabel={of} disabled={!onPress} onPress={onPress} hitSlop={ROOM}>
      <Text role="caption" tone={onPress ? 'link' : 'disabled'}>
        {label}
      </Text>
    </Pressable44>
  );
}

/** Makes a word as large as a finger. */
const ROOM = { top: 14, bottom: 14, left: 12, right: 12 };

const styles = StyleSheet.create({
  actions: { flexDirection: 'row', gap: spacing[6] },
  hidden: { opacity: 0, pointerEvents: 'none' },
});
