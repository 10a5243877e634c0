import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function ModelPickerScreen() {
  return <UnbuiltScreen title="选择模型" />;
}
