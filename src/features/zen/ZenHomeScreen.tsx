import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function ZenHomeScreen() {
  return <UnbuiltScreen title="静澜" />;
}
