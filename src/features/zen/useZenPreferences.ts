import { useEffect } from 'react';
import { useStore } from 'zustand';
import { usePrincipal } from '@/core/services';
import { useMe } from '@/features/auth/account/useMe';
import { zenPreferencesStore } from './zenPreferencesStore';

/** The listener's preferences, kept in step with their account while the calling screen is there. */
export function useZenPreferences() {
  const { hydrated, prefs, sync, skipTrack, restoreTrack, setVolume, setLastTrack } =
    useStore(zenPreferencesStore);
  useEffect(() => {
    zenPreferencesStore.getState().hydrate();
  }, []);

  const userId = usePrincipal();
  const { data: account } = useMe();
  const server = account?.personalization.zenMusic;
  useEffect(() => {
    if (hydrated && userId && server) zenPreferencesStore.getState().applyServerPreferences(userId, server);
  }, [hydrated, userId, server]);

  return { hydrated, prefs, sync, skipTrack, restoreTrack, setVolume, setLastTrack };
}

/** Reports the tracks of the list that is shown, and answers which of them are new. */
export function useZenNewBadges(ids: readonly string[]): string[] {
  const hydrated = useStore(zenPreferencesStore, (state) => state.hydrated);
  const key = ids.join(',');
  useEffect(() => {
    if (hydrated && key) zenPreferencesStore.getState().observeManifest(key.split(','));
  }, [hydrated, key]);
  return useStore(zenPreferencesStore, (state) => state.newTrackIds);
}
