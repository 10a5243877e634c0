import { Stack } from 'expo-router';
import { useRouteFocused } from '@/core/navigation';
import { VideoPlayerScreen } from '@/features/videos/feed/VideoPlayerScreen';
import { useRouteParam } from '@/shell/useRouteParam';
import { ThemeScope } from '@/ui/theme';

export default function VideoPlayerRoute() {
  return (
    <ThemeScope forceDark>
      <Stack.Screen options={{ headerShown: false, animation: 'fade' }} />
      <VideoPlayerScreen videoId={useRouteParam('videoId')} focused={useRouteFocused()} />
    </ThemeScope>
  );
}
