import { usePublicQuery } from '@/core/serverQueries';
import { services, useFlag } from '@/core/services';

/** Whether this build, this device and the server all let the user sign in with Google. */
export function useGoogleAuthAvailability(): boolean {
  const isOn = useFlag('native_google_auth');
  const { config, platform } = services();
  const enabled = isOn && platform.auth.googleSignInSupported && config.profile !== 'fixture';
  const { data } = usePublicQuery('getAuthCapabilities', { enabled, staleTime: 60_000 });
  return enabled && data?.nativeGoogleSignIn === true;
}
