import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export default function Screen() {
  return <UnbuiltScreen title="视频" />;
}
