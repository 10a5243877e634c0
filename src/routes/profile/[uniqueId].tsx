import { MsgPublicProfileScreen } from '@/features/profile/MsgPublicProfileScreen';
import { useRouteParam } from '@/shell/useRouteParam';

export default function MsgPublicProfileRoute() {
  return <MsgPublicProfileScreen uniqueId={useRouteParam('uniqueId')} />;
}
