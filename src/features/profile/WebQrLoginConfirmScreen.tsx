import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function WebQrLoginConfirmScreen() {
  return <UnbuiltScreen title="网页登录" />;
}
