import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function DeveloperScreen() {
  return <UnbuiltScreen title="开发者" />;
}
