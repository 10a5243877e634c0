import { type ReactElement, useRef } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import type { MessagingMessage } from '@/core/contract/records/messaging';
import { isGone } from '@/core/operations';
import { useAndroidBackHandler } from '@/shell/useAndroidBackHandler';
import { useIsScreenFocused } from '@/ui/hooks';
import { Pressable44, Surface, Text } from '@/ui/primitives';
import { minHitTarget, spacing } from '@/ui/theme';
import { showToast } from '@/ui/toastStore';
import { useMessagingEventStream } from '../events/useMessagingEvents';
import { HIT_HAS_CHANGED, type Hit, readHit } from './readHit';

interface HitContextProps {
  conversationRef: string;
  hit: Hit;
  /** Somebody is looking. */
  focused: boolean;
  renderMessage: (message: MessagingMessage) => ReactElement;
  /** One of the messages may have been recalled. */
  onReread: (hit: Hit) => void;
  onClose: () => void;
}

export function HitContext({
  conversationRef,
  hit: { cursor, messages, focusId, heard },
  focused,
  renderMessage,
  onReread,
  onClose,
}: HitContextProps) {
  const isHere = useIsScreenFocused();
  const list = useRef<ScrollView>(null);
  /** The hit keeps its place while pictures arrive above it, until somebody reads on by themselves. */
  const isTouched = useRef(false);
  useAndroidBackHandler(() => {
    onClose();
    return true;
  });
  useMessagingEventStream({
    enabled: focused,
    heard,
    async reread() {
      try {
        onReread(await readHit(conversationRef, cursor));
      } catch (error) {
        // Another hit may be open by now.
        if (!isGone(error) || !isHere()) return;
        showToast(HIT_HAS_CHANGED);
        onClose();
      }
    },
  });
  return (
    <View style={styles.all}>
      <Surface level="surface" style={styles.bar}>
        <Text role="caption" tone="secondary" style={styles.words}>
          搜索命中的消息上下文
        </Text>
        <Pressable44 onPress={onClose} style={styles.back}>
          <Text role="caption" tone="link">
            返回完整会话
          </Text>
        </Pressable44>
      </Surface>
      <ScrollView
        ref={list}
        keyboardShouldPersistTaps="handled"
        testID="dm-message-list"
        maintainVisibleContentPosition={{ minIndexForVisible: 0 }}
        onTouchStart={() => {
          isTouched.current = true;
        }}
      >
        {messages.map((message) => (
          <View
            key={message.id}
            onLayout={
              message.id === focusId
                ? ({ nativeEvent: { layout } }) => {
                    if (!isTouched.current) {
                      list.current?.scrollTo({ y: layout.y - ABOVE_HIT, animated: false });
                    }
                  }
                : undefined
            }
          >
            {renderMessage(message)}
          </View>
        ))}
      </ScrollView>
    </View>
  );
}

/** What is seen of the messages before the hit. */
const ABOVE_HIT = 160;

const styles = StyleSheet.create({
  all: { flex: 1 },
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing[2],
    paddingHorizontal: spacing.pageMargin,
  },
  words: { flex: 1 },
  back: { minHeight: minHitTarget, justifyContent: 'center' },
});
