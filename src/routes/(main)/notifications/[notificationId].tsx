import { NotificationDestinationScreen } from '@/features/push/NotificationDestinationScreen';
import { useRouteParam } from '@/shell/useRouteParam';

export default function NotificationDestinationRoute() {
  return <NotificationDestinationScreen notificationId={useRouteParam('notificationId')} />;
}
