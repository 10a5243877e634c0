import { Stack } from 'expo-router';

export default function ZenLayout() {
  return <Stack screenOptions={{ headerShown: false }} />;
}
