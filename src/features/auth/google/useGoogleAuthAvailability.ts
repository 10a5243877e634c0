import { useQuery } from '@tanstack/react-query';
import { getAuthCapabilities } from '@/core/navigation/webLogin';
import { services, useFlag } from '@/core/services';

/** Whether this build, this device and the server all let the user sign in with Google. */
export function useGoogleAuthAvailability(): boolean {
  const isOn = useFlag('native_google_auth');
  const { config, platform } = services();
  const enabled = isOn && platform.auth.googleSignInSupported && config.profile !== 'fixture';
  const { data } = useQuery({
    queryKey: ['public', 'getAuthCapabilities', 'native-google-sign-in'],
    queryFn: getAuthCapabilities,
    enabled,
    staleTime: 60_000,
    retry: 1,
  });
  return enabled && data?.nativeGoogleSignIn === true;
}
