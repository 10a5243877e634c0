import { useRouteFocused } from '@/core/navigation';
import { DarkScreen } from '@/features/videos/feed/DarkScreen';
import { VideoPlayerScreen } from '@/features/videos/feed/VideoPlayerScreen';
import { useRouteParam } from '@/shell/useRouteParam';

export default function VideoPlayerRoute() {
  return (
    <DarkScreen animation="fade">
      <VideoPlayerScreen videoId={useRouteParam('videoId')} focused={useRouteFocused()} />
    </DarkScreen>
  );
}
