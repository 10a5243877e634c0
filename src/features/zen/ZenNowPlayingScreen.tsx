import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function ZenNowPlayingScreen() {
  return <UnbuiltScreen title="正在播放" />;
}
