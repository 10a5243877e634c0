import { usePublicQuery } from '@/core/serverQueries';
import { services, useFlag } from '@/core/services';
import { useRetryUntilLoaded } from '@/ui/state/useRetryUntilLoaded';

/** Whether this build, this device and the server all support Google sign-in. */
export function useGoogleAuthAnswer(): { isAvailable: boolean; isAsked: boolean } {
  const isOn = useFlag('native_google_auth');
  const { config, platform } = services();
  const enabled = isOn && platform.auth.googleSignInSupported && config.profile !== 'fixture';
  const { data, isLoading } = useRetryUntilLoaded(
    usePublicQuery('getAuthCapabilities', { enabled, staleTime: 60_000 }),
  );
  return { isAvailable: enabled && data?.nativeGoogleSignIn === true, isAsked: isLoading };
}

export const useGoogleAuthAvailability = (): boolean => useGoogleAuthAnswer().isAvailable;
