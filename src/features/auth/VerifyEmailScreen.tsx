import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function VerifyEmailScreen() {
  return <UnbuiltScreen title="验证邮箱" />;
}
