import { InboxThreadScreen } from '@/features/hub/InboxThreadScreen';
import { useRouteParam } from '@/shell/useRouteParam';

export default function InboxThreadRoute() {
  return <InboxThreadScreen threadId={useRouteParam('threadId')} />;
}
