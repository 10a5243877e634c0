import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function VideoFeedRoute() {
  return <UnbuiltScreen title="视频" />;
}
