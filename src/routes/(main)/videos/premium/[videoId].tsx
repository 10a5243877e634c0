import { DarkScreen } from '@/features/videos/feed/DarkScreen';
import { PremiumPlayerScreen } from '@/features/videos/feed/PremiumPlayerScreen';
import { useRouteParam } from '@/shell/useRouteParam';

export default function PremiumPlayerRoute() {
  return (
    <DarkScreen>
      <PremiumPlayerScreen videoId={useRouteParam('videoId')} />
    </DarkScreen>
  );
}
