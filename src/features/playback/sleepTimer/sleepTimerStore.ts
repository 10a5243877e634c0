import { AppState } from 'react-native';
import { services } from '@/core/services';
import { createSleepTimer } from './createSleepTimer';

/** The one sleep timer of the app: everything that plays stops on it. */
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
