import { useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { isApiError } from '@/core/operations';
import {
  ConversationComposerChrome,
  ConversationHeader,
  ConversationKeyboardAvoider,
} from '@/shell/conversation';
import { Text } from '@/ui/primitives';
import { EmptyState, InsteadOfData } from '@/ui/state';
import { useTheme } from '@/ui/theme';
import { MessageComposer } from '../composer/MessageComposer';
import { ConversationNotice } from './ConversationNotice';
import { DmBubble } from './DmBubble';
import { MessageList, type MessageListHandle } from './MessageList';
import { useConversation } from './useConversation';
import { useOutgoing } from './useOutgoing';
import { useReadMark } from './useReadMark';

interface ConversationPageProps {
  userId: string;
  conversationRef: string;
  focused: boolean;
}

const isGone = (error: unknown) => isApiError(error) && [403, 404, 410].includes(error.status);

export function ConversationPage({ userId, conversationRef, focused }: ConversationPageProps) {
  const { colors } = useTheme();
  const { query, conversation, messages, newest, older, loadOlder, reread } = useConversation(
    userId,
    conversationRef,
    focused,
  );
  const list = useRef<MessageListHandle>(null);
  const outgoing = useOutgoing({
    userId,
    conversationRef,
    newest,
    reread,
    onSent: () => list.current?.scrollToNewest(),
  });
  useReadMark({ conversationRef, unreadCount: conversation?.unreadCount ?? 0, messages, focused });

  const canReply = conversation?.canReply ?? false;
  const counterpart = conversation?.kind === 'peer' ? conversation.counterpart : undefined;
  const peerAvatarUrl = counterpart?.avatarUrl ?? null;
  return (
    <View style={{ flex: 1, backgroundColor: colors['bg.canvas'] }}>
      <ConversationHeader
        back
        title={conversation?.title || '私信'}
        subtitle={counterpart && canReply ? '可私信' : undefined}
        avatarUrl={peerAvatarUrl}
      />
      {query.data === undefined ? (
        <InsteadOfData
          query={query}
          loading="加载会话"
          offline={OFFLINE}
          failed={(error) => (isGone(error) ? { title: '会话打不开' } : OFFLINE)}
        />
      ) : (
        <>
          <ConversationNotice query={query} />
          <ConversationKeyboardAvoider>
            <View style={styles.messages}>
              {messages.length === 0 ? (
                <EmptyState title="还没有消息" />
              ) : (
                <MessageList
                  ref={list}
                  messages={messages}
                  older={older}
                  onOlder={() => loadOlder().catch(() => {})}
                  renderMessage={(message) => (
                    <DmBubble
                      message={message}
                      peerAvatarUrl={peerAvatarUrl}
                      onLongPress={() => {}}
                      onImagePress={() => {}}
                    />
                  )}
                />
              )}
            </View>
            <ConversationComposerChrome>
              {outgoing.isUncertain ? (
                <Text role="caption" tone="warn" accessibilityLiveRegion="polite">
                  {query.error ? '发送结果不确定，网络恢复后会自动确认' : '刚才没有发出去，请重试'}
                </Text>
              ) : null}
              <MessageComposer
                text={outgoing.text}
                onChangeText={outgoing.changeText}
                canReply={canReply}
                sendLabel={outgoing.isSending ? '发送中' : '发送'}
                sendDisabled={!canReply || outgoing.isSending || outgoing.text.trim() === ''}
                onSend={() => outgoing.send([])}
              />
            </ConversationComposerChrome>
          </ConversationKeyboardAvoider>
        </>
      )}
    </View>
  );
}

const OFFLINE = { title: '暂时连不上', hint: '回到应用或网络恢复后会自动重试' };

const styles = StyleSheet.create({ messages: { flex: 1 } });
