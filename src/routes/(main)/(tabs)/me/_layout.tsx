import { Stack } from 'expo-router';
import { screenLayout } from '@/shell/ScreenBoundary';

/** When a link opens a page of the settings, "back" leads to the first one. */
export const unstable_settings = { anchor: 'index' };

export default function MeLayout() {
  return <Stack screenLayout={screenLayout} screenOptions={{ headerShown: false }} />;
}
