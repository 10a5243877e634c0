import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function PremiumPlayerScreen(_props: { videoId: string }) {
  return <UnbuiltScreen title="视频" />;
}
