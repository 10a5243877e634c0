import type { AppStateStatus } from 'react-native';
import { useStore } from 'zustand';
import { isRecord } from '@/core/isRecord';
import { createDeviceRecord } from '@/core/storage/deviceRecord';
import { DEVICE_KEYS } from '@/core/storage/keys';
import { isSleepTimerActive, normalizeSleepTimerMinutes } from './sleepTimer';
import { sleepTimerHasActivePlayback, sleepTimerStore } from './sleepTimerStore';

interface AutoSleepTimer {
  /** Null when the automatic timer is off. */
  minutes: number | null;
}

export const readAutoSleepTimer = (stored: unknown): AutoSleepTimer => ({
  minutes: isRecord(stored) ? normalizeSleepTimerMinutes(stored.minutes) : null,
});

/** After how many minutes playback stops once the user has left the app. */
export const autoSleepTimerStore = createDeviceRecord<AutoSleepTimer>({
  key: DEVICE_KEYS.autoSleepTimer,
  empty: { minutes: null },
  read: readAutoSleepTimer,
});

export const useAutoSleepMinutes = () => useStore(autoSleepTimerStore, ({ value }) => value.minutes);

/** Null turns the automatic timer off. An invalid duration is ignored. */
export function setAutoSleepMinutes(value: unknown): void {
  const minutes = normalizeSleepTimerMinutes(value);
  if (minutes !== null || value === null) autoSleepTimerStore.change(() => ({ minutes }));
}

/** The ID of the timer that was set automatically. A timer that the user has set must not be cancelled. */
let automaticTimerId: number | null = null;

/** Sets the timer when the user leaves the app during playback, and cancels it when they return in time. */
export function handleAutoSleepAppState(state: AppStateStatus): void {
  const { timer, arm, cancel } = sleepTimerStore.getState();
  if (state === 'background') {
    const { minutes } = autoSleepTimerStore.getState().value;
    if (minutes === null || isSleepTimerActive(timer) || !sleepTimerHasActivePlayback()) return;
    if (arm(minutes) === 'armed') automaticTimerId = sleepTimerStore.getState().timer.id;
  } else if (state === 'active') {
    if (automaticTimerId !== null && timer.id === automaticTimerId) cancel();
    automaticTimerId = null;
  }
}
