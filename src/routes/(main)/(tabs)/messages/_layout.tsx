import { Stack } from 'expo-router';
import { screenLayout } from '@/shell/ScreenBoundary';

export default function MessagesLayout() {
  return <Stack screenLayout={screenLayout} screenOptions={{ headerShown: false }} />;
}
