import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function NotFoundScreen() {
  return <UnbuiltScreen title="找不到页面" />;
}
