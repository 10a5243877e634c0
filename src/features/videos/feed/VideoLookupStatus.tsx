import { goBack } from '@/shell/goBack';
import { Page } from '@/shell/Page';
import { QueryStatus } from '@/ui/state';
import type { ServerQuery } from '@/ui/state/serverQuery';

/** Shown while a single video is loading, and when it cannot be found. */
export const VideoLookupStatus = ({
  query,
  loading = '加载视频',
}: {
  query: ServerQuery;
  loading?: string;
}) => (
  <Page title="视频">
    <QueryStatus
      query={query}
      loading={loading}
      failed={{ title: '视频暂不可用', canRetry: true }}
      empty={{ title: '未找到，请核对 ID', action: { label: '回到视频', onPress: () => goBack() } }}
    />
  </Page>
);
