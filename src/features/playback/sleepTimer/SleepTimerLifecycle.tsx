import { useEffect } from 'react';
import { AppState } from 'react-native';
import { services } from '@/core/services';
import { buildNowPlayingArtist } from '../nowPlaying';
import { brandArtworkUri, ensureBrandArtworkUri } from '../nowPlaying/brandArtwork';
import { autoSleepTimerStore, handleAutoSleepAppState } from './autoSleepTimerStore';
import { registerSleepTimerMetadataSink, sleepTimerStore } from './sleepTimerStore';

function showOnLockScreen(endsAt: number | null) {
  const { audio } = services();
  const artworkUrl = brandArtworkUri();
  audio.updateLockScreenMetadata({
    artist: buildNowPlayingArtist(endsAt),
    ...(artworkUrl ? { artworkUrl } : {}),
  });
  audio.scheduleSleepStop(endsAt);
}

/** Keeps the lock screen in step with the sleep timer, and the timer with the user's coming and going. */
export function SleepTimerLifecycle() {
  useEffect(() => {
    autoSleepTimerStore.load();
    const unregister = registerSleepTimerMetadataSink(showOnLockScreen);
    ensureBrandArtworkUri().then(() => showOnLockScreen(sleepTimerStore.getState().timer.endsAt));
    const subscription = AppState.addEventListener('change', handleAutoSleepAppState);
    // Android may have taken the screens away from an app that stayed alive for its music.
    handleAutoSleepAppState(AppState.currentState);
    return () => {
      subscription.remove();
      unregister();
    };
  }, []);
  return null;
}
