import { View } from 'react-native';
import { useUserQuery } from '@/core/serverQueries';
import { useFlag } from '@/core/services';
import { useChangedElsewhere } from '@/features/me/useChangedElsewhere';
import { FeatureUnavailable } from '@/shell/FeatureUnavailable';
import { Page } from '@/shell/Page';
import { PageScroll } from '@/shell/PageScroll';
import { RequireSession } from '@/shell/session/RequireSession';
import { Text } from '@/ui/primitives';
import { ServerView } from '@/ui/state';
import { spacing } from '@/ui/theme';
import { ManagedReplies } from './privacy/ManagedReplies';
import { WhoMayWrite } from './privacy/WhoMayWrite';

export function MessagingPrivacyScreen() {
  const hasPrivacy = useFlag('messaging_block_report');
  const hasAi = useFlag('ai_features');
  const hasDrafts = useFlag('messaging_ai_drafts') && hasAi;
  return (
    <Page title="消息与隐私" testID="MSG_AI_SETTINGS">
      {hasPrivacy || hasDrafts ? (
        <RequireSession reason="登录后管理消息与隐私">
          <MessagingPrivacyBody hasPrivacy={hasPrivacy} hasDrafts={hasDrafts} />
        </RequireSession>
      ) : (
        <FeatureUnavailable />
      )}
    </Page>
  );
}

interface MessagingPrivacyBodyProps {
  hasPrivacy: boolean;
  /** Whether the assistant may draft replies. */
  hasDrafts: boolean;
}

function MessagingPrivacyBody({ hasPrivacy, hasDrafts }: MessagingPrivacyBodyProps) {
  const settings = useUserQuery('getMessagingSettings', { ...useChangedElsewhere(), enabled: hasPrivacy });
  const replies = (
    <>
      <ManagedReplies />
      <View style={{ paddingHorizontal: spacing.pageMargin }}>
        <Text role="caption" tone="secondary">
          AI 生成的回复永远不会自动发送：草稿只回填输入框，由你确认后发送；具体会话可随时暂停。
        </Text>
      </View>
    </>
  );
  if (!hasPrivacy) return <PageScroll keyboardAvoiding>{replies}</PageScroll>;
  return (
    <ServerView query={settings} loading="加载隐私设置" failed={{ title: '隐私设置暂不可用' }}>
      {({ initialDmAccess }) => (
        <PageScroll keyboardAvoiding>
          <WhoMayWrite access={initialDmAccess} />
          {hasDrafts ? replies : null}
        </PageScroll>
      )}
    </ServerView>
  );
}
