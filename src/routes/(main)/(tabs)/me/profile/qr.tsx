import { ProfileQrScannerScreen } from '@/features/profile/ProfileQrScannerScreen';
import { useRouteParam } from '@/shell/useRouteParam';

export default function ProfileQrScannerRoute() {
  return <ProfileQrScannerScreen initialMode={useRouteParam('mode') === 'my-code' ? 'my-code' : 'scan'} />;
}
