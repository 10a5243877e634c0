import { Stack } from 'expo-router';
import { PremiumPlayerScreen } from '@/features/videos/feed/PremiumPlayerScreen';
import { useRouteParam } from '@/shell/useRouteParam';
import { ThemeScope } from '@/ui/theme';

export default function PremiumPlayerRoute() {
  return (
    <ThemeScope forceDark>
      <Stack.Screen options={{ headerShown: false }} />
      <PremiumPlayerScreen videoId={useRouteParam('videoId')} />
    </ThemeScope>
  );
}
