import { useEffect } from 'react';
import { Page } from '@/shell/Page';
import { returnTo } from '@/shell/returnTo';
import { EmptyState, ErrorState, LoadingState } from '@/ui/state';
import { useSingleVideo } from '../archive/useSingleVideo';
import { unifiedFeedIntent } from './feedIntent';

/** Old links to members videos end here. It finds the video and opens the feed at it. */
export function PremiumPlayerScreen({ videoId }: { videoId: string }) {
  const { item, isLoading, isError, refetch } = useSingleVideo(videoId);
  useEffect(() => {
    if (item) returnTo(unifiedFeedIntent(item, 'premium'));
  }, [item]);

  return (
    <Page title="视频">
      {item ? (
        <LoadingState label="返回视频流" />
      ) : isLoading ? (
        <LoadingState label="定位视频" />
      ) : isError ? (
        <ErrorState fullscreen title="视频暂不可用" onRetry={refetch} />
      ) : (
        <EmptyState fullscreen title="未找到，请核对 ID" />
      )}
    </Page>
  );
}
