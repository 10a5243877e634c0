import { usePublicQuery } from '@/core/serverQueries';
import { services, useFlag } from '@/core/services';
import { useRetryUntilLoaded } from '@/ui/state/useRetryUntilLoaded';

/** Whether this build, this device and the server all support Google sign-in. */
export function useGoogleAuthStatus(): { isAvailable: boolean; isLoading: boolean } {
  const isOn = useFlag('native_google_auth');
  const { config, platform } = services();
  const enabled = isOn && platform.auth.googleSignInSupported && config.profile !== 'fixture';
  const { data, isLoading } = useRetryUntilLoaded(
    usePublicQuery('getAuthCapabilities', { enabled, staleTime: 60_000 }),
  );
  return { isAvailable: enabled && data?.nativeGoogleSignIn === true, isLoading };
}

export const useGoogleAuthAvailability = (): boolean => useGoogleAuthStatus().isAvailable;
