import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function RegisterScreen(_props: { referralCode?: string }) {
  return <UnbuiltScreen title="注册" />;
}
