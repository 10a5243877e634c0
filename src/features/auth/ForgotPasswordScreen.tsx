import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function ForgotPasswordScreen() {
  return <UnbuiltScreen title="忘记密码" />;
}
