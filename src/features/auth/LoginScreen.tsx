import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function LoginScreen(_props: { reason?: string; intentPath?: string; intentParams?: string }) {
  return <UnbuiltScreen title="登录" />;
}
