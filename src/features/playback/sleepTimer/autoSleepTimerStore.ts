import AsyncStorage from '@react-native-async-storage/async-storage';
import type { AppStateStatus } from 'react-native';
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { isSleepTimerActive, normalizeSleepTimerMinutes } from './sleepTimer';
import { sleepTimerHasActivePlayback, sleepTimerStore } from './sleepTimerStore';

export const AUTO_SLEEP_TIMER_STORAGE_KEY = 'quillspire.sleepTimer.autoStop.v1';

interface AutoSleepTimerState {
  hydrated: boolean;
  /** Null while the automatic stop is off. */
  minutes: number | null;
  hydrate(): Promise<void>;
  /** Null turns the automatic stop off; a duration out of range changes nothing. */
  setMinutes(value: unknown): void;
}

/** How long it may play on after the user has left the app. Kept on the device. */
export const autoSleepTimerStore = createStore<AutoSleepTimerState>()((set, get) => ({
  hydrated: false,
  minutes: null,

  async hydrate() {
    if (get().hydrated) return;
    let { minutes } = get();
    try {
      const text = await AsyncStorage.getItem(AUTO_SLEEP_TIMER_STORAGE_KEY);
      if (text) minutes = normalizeSleepTimerMinutes(JSON.parse(text).minutes);
    } catch {
      minutes = null;
    }
    // What the user has chosen meanwhile stands.
    if (!get().hydrated) set({ minutes, hydrated: true });
  },

  setMinutes(value) {
    const minutes = normalizeSleepTimerMinutes(value);
    if (minutes === null && value !== null) return;
    set({ minutes, hydrated: true });
    AsyncStorage.setItem(AUTO_SLEEP_TIMER_STORAGE_KEY, JSON.stringify({ minutes })).catch(() => {});
  },
}));

export const useAutoSleepTimer = () => useStore(autoSleepTimerStore);

/** The deadline that was set when the user left, to tell it from one that the user has set. */
let autoArmedEndsAt: number | null = null;

/** Arms the timer when the user leaves while something plays, and takes it back when they return in time. */
export function handleAutoSleepAppState(state: AppStateStatus): void {
  const { timer, arm, cancel } = sleepTimerStore.getState();
  if (state === 'background') {
    const { minutes } = autoSleepTimerStore.getState();
    if (minutes === null || isSleepTimerActive(timer) || !sleepTimerHasActivePlayback()) return;
    if (arm(minutes) === 'armed') autoArmedEndsAt = sleepTimerStore.getState().timer.endsAt;
  } else if (state === 'active') {
    if (autoArmedEndsAt !== null && timer.endsAt === autoArmedEndsAt) cancel();
    autoArmedEndsAt = null;
  }
}
