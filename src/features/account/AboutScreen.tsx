import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function AboutScreen() {
  return <UnbuiltScreen title="关于" />;
}
