import { screenHref } from '@/core/navigation/screenHref';
import { useFlag } from '@/core/services';
import { AiScreen } from '@/shell/AiScreen';
import { FailClosedScreen } from '@/shell/FailClosedScreen';
import { goBack } from '@/shell/goBack';
import { Page } from '@/shell/Page';
import { PageScroll } from '@/shell/PageScroll';
import { Surface, Text } from '@/ui/primitives';
import { spacing } from '@/ui/theme';

export function ChatShareExportScreen({ conversationId }: { conversationId: string }) {
  const canShare = useFlag('conversation_public_share');
  return (
    <AiScreen title="分享会话" reason="登录后分享会话">
      {canShare ? (
        <Page
          title="分享会话"
          subtitle={conversationId}
          onBack={() => goBack(screenHref('CHAT_CONVERSATION', { conversationId }))}
        >
          <PageScroll>
            <Surface
              level="surface3.attention"
              radius="card"
              style={{ gap: spacing[2], marginHorizontal: spacing.pageMargin, padding: spacing.cardPadding }}
            >
              <Text role="headline">冻结内容将公开可访问</Text>
              <Text role="caption" tone="secondary">
                分享后的快照任何人都能打开；当前版本没有撤回入口，请确认内容不含私密信息。
              </Text>
            </Surface>
          </PageScroll>
        </Page>
      ) : (
        <FailClosedScreen />
      )}
    </AiScreen>
  );
}
