import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function ResetPasswordScreen() {
  return <UnbuiltScreen title="重置密码" />;
}
