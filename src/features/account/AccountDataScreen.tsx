import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function AccountDataScreen() {
  return <UnbuiltScreen title="数据与账号" />;
}
