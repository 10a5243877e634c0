import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function ReadingSettingsScreen() {
  return <UnbuiltScreen title="阅读设置" />;
}
