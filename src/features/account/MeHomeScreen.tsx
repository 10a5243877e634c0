import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function MeHomeScreen() {
  return <UnbuiltScreen title="设置" />;
}
