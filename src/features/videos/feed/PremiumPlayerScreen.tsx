import { useEffect } from 'react';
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

  if (item) return <LoadingState label="返回视频流" />;
  if (isLoading) return <LoadingState label="定位视频" />;
  if (isError) return <ErrorState fullscreen title="视频暂不可用" onRetry={refetch} />;
  return <EmptyState fullscreen title="未找到，请核对 ID" />;
}
