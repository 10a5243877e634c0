import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function NotificationSettingsScreen() {
  return <UnbuiltScreen title="通知" />;
}
