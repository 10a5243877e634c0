import { Redirect } from 'expo-router';
import { DEFAULT_LANDING } from '@/core/navigation';

export function BootstrapRedirect() {
  return <Redirect href={DEFAULT_LANDING} />;
}
