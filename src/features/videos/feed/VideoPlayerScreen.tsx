import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function VideoPlayerScreen(_props: { videoId: string; focused?: boolean }) {
  return <UnbuiltScreen title="视频" />;
}
