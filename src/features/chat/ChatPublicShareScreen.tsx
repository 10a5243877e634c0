import { usePublicQuery } from '@/core/serverQueries';
import { useFlag } from '@/core/services';
import { FailClosedScreen } from '@/shell/FailClosedScreen';
import { FeatureUnavailable } from '@/shell/FeatureUnavailable';
import { Page } from '@/shell/Page';
import { PageScroll } from '@/shell/PageScroll';
import { Text } from '@/ui/primitives';
import { ServerView } from '@/ui/state';
import { spacing } from '@/ui/theme';

const TITLE = '分享的对话';

/** A conversation that a user has shared publicly. */
export function ChatPublicShareScreen({ shareId }: { shareId: string }) {
  const hasAssistant = useFlag('ai_features');
  const canShare = useFlag('conversation_public_share');
  if (hasAssistant && !canShare) return <FailClosedScreen />;
  return (
    <Page title={TITLE}>
      {hasAssistant ? <Snapshot key={shareId} shareId={shareId} /> : <FeatureUnavailable />}
    </Page>
  );
}

function Snapshot({ shareId }: { shareId: string }) {
  const query = usePublicQuery('getPublicConversationShare', { params: { shareId } });
  return (
    <ServerView
      query={query}
      isEmpty={(snapshot) => snapshot === null}
      loading="加载分享内容"
      failed={{ title: '这个分享打不开', requestId: null, canRetry: true }}
      empty={{ title: '分享不存在或已失效' }}
    >
      {(snapshot) => (
        <PageScroll>
          <Text role="title1" style={{ paddingHorizontal: spacing.pageMargin }}>
            {snapshot?.title ?? '对话快照'}
          </Text>
        </PageScroll>
      )}
    </ServerView>
  );
}
