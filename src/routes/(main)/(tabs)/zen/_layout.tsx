import { Stack } from 'expo-router';
import { screenLayout } from '@/shell/ScreenBoundary';

export default function ZenLayout() {
  return <Stack screenLayout={screenLayout} screenOptions={{ headerShown: false }} />;
}
