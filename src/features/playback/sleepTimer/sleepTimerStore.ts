import { AppState } from 'react-native';
import { services } from '@/core/services';
import { createSleepTimer } from './createSleepTimer';

/** The app's only sleep timer. It stops both music and video. */
const sleepTimer = createSleepTimer({
  audio() {
    try {
      return services().audio;
    } catch {
      return null;
    }
  },
  onForeground(listener) {
    const subscription = AppState.addEventListener('change', (state) => state === 'active' && listener());
    return () => subscription.remove();
  },
});

export const sleepTimerStore = sleepTimer.store;
export const registerSleepTimerSink = sleepTimer.registerSink;
export const registerSleepTimerMetadataSink = sleepTimer.registerMetadataSink;
export const registerSleepTimerPlaybackSource = sleepTimer.registerPlaybackSource;
export const sleepTimerHasActivePlayback = sleepTimer.hasActivePlayback;
