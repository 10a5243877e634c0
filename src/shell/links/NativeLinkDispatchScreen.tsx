import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function NativeLinkDispatchScreen() {
  return <UnbuiltScreen title="打开链接" />;
}
