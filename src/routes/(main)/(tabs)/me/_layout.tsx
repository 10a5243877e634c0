import { Stack } from 'expo-router';
import { screenLayout } from '@/shell/ScreenBoundary';

/** Lies under every page of the settings that a link opens. */
export const unstable_settings = { anchor: 'index' };

export default function MeLayout() {
  return <Stack screenLayout={screenLayout} screenOptions={{ headerShown: false }} />;
}
