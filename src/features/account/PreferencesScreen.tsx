import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function PreferencesScreen() {
  return <UnbuiltScreen title="偏好设置" />;
}
