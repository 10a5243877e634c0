import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function ForceUpgradeScreen() {
  return <UnbuiltScreen title="请更新应用" />;
}
