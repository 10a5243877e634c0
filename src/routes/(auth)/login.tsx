import { useLocalSearchParams } from 'expo-router';
import { LoginScreen } from '@/features/auth/LoginScreen';

export default function LoginRoute() {
  return <LoginScreen {...useLocalSearchParams<{ intentPath?: string; intentParams?: string }>()} />;
}
