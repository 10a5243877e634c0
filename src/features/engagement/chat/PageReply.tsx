import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';
import { screenHref } from '@/core/navigation/screenHref';
import { isUnderWay, sendAssembledText } from '@/core/streams/chatSend';
import { SafeMarkdown } from '@/features/chat/markdown/SafeMarkdown';
import { returnTo } from '@/shell/returnTo';
import { TextLink } from '@/ui/form';
import { Surface, Text } from '@/ui/primitives';
import { spacing } from '@/ui/theme';
import type { PageTurn } from './pageTurns';
import { rereadPageChat } from './rereadPageChat';

export const UNCERTAIN_COPY = '结果不确定，请查看余额后重试';

/** What the assistant has said, and under it how that has ended. */
export function PageAnswer({ text, children }: { text: string; children?: ReactNode }) {
  return (
    <View style={styles.row}>
      <Surface level="surface3.ai" radius="card" style={styles.card}>
        {text ? <SafeMarkdown markdown={text} accessibilityPrefix="助理说：" /> : null}
        {children}
      </Surface>
    </View>
  );
}

interface PageReplyProps {
  turn: PageTurn;
  /** The server is being asked what it has. */
  isReading: boolean;
}

/** An answer as it is written. It draws itself, and not the list around it. */
export function PageReply({ turn, isReading }: PageReplyProps) {
  const state = useStore(turn.reply);
  const { status, errorStatus, stream } = state;
  const text = sendAssembledText(state);
  const isBroke = errorStatus === 402;
  return (
    <PageAnswer text={text}>
      {isUnderWay(state) && !text ? <Text tone="secondary">正在思考…</Text> : null}
      {status === 'refused' && stream.refusal ? (
        <Text tone="warn" accessibilityLiveRegion="polite">
          {stream.refusal.refusalText}
        </Text>
      ) : null}
      {status === 'uncertain' ? (
        <Text tone="warn" accessibilityLiveRegion="polite">
          {UNCERTAIN_COPY}
        </Text>
      ) : null}
      {status === 'error' ? (
        <Text tone="danger" accessibilityLiveRegion="polite">
          {isBroke ? '余额不足' : stream.errorText || '这次没能生成回答'}
        </Text>
      ) : null}
      {status === 'uncertain' || isBroke ? (
        <View style={styles.link}>
          {isBroke ? (
            <TextLink
              role="caption"
              label="本次未扣费；查看钱包 ›"
              onPress={() => returnTo(screenHref('WALLET_HOME'))}
            />
          ) : (
            <TextLink
              role="caption"
              label={isReading ? '正在核对历史…' : '核对历史'}
              accessibilityLabel="核对 Page Chat 历史"
              onPress={() => {
                if (!isReading) rereadPageChat(turn.userId);
              }}
            />
          )}
        </View>
      ) : null}
    </PageAnswer>
  );
}

const styles = StyleSheet.create({
  row: { paddingHorizontal: spacing.pageMargin, paddingVertical: spacing[2] },
  card: { gap: spacing[2], padding: spacing[3] },
  link: { alignItems: 'flex-start' },
});
