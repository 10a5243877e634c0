import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function NotificationDestinationScreen(_props: { notificationId: string }) {
  return <UnbuiltScreen title="通知" />;
}
