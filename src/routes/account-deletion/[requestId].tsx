import { DeletionStatusPublicScreen } from '@/features/account/deletion/DeletionStatusPublicScreen';
import { useRouteParam } from '@/shell/useRouteParam';

export default function DeletionStatusPublicRoute() {
  return <DeletionStatusPublicScreen requestId={useRouteParam('requestId')} />;
}
