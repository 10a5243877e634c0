import { useFocusedEffect } from '@/core/navigation';
import { Page } from '@/shell/Page';
import { returnTo } from '@/shell/returnTo';
import { LoadingState } from '@/ui/state';
import { useSingleVideo } from '../archive/useSingleVideo';
import { unifiedFeedIntent } from './position/feedIntent';
import { VideoLookupStatus } from './VideoLookupStatus';

/** Old links to members-only videos open this screen. It finds the video and opens it in the feed. */
export function PremiumPlayerScreen({ videoId }: { videoId: string }) {
  const { item, query } = useSingleVideo(videoId);
  useFocusedEffect(() => {
    if (item) returnTo(unifiedFeedIntent(item, 'premium'));
  }, item);

  if (!item) return <VideoLookupStatus query={query} loading="定位视频" />;
  return (
    <Page title="视频">
      <LoadingState label="返回视频流" />
    </Page>
  );
}
