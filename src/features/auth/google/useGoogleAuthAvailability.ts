import { usePublicQuery } from '@/core/serverQueries';
import { services, useFlag } from '@/core/services';

/** Whether this build and the server let the user sign in with Google. */
export function useGoogleAuthAvailability(): boolean {
  const isOn = useFlag('native_google_auth');
  const enabled = isOn && services().config.profile !== 'fixture';
  const { data } = usePublicQuery('getAuthCapabilities', { enabled, staleTime: 60_000 });
  return enabled && data?.nativeGoogleSignIn === true;
}
