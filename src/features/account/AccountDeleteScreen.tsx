import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function AccountDeleteScreen() {
  return <UnbuiltScreen title="注销账号" />;
}
