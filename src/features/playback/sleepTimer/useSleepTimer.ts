import { useStore } from 'zustand';
import { formatSleepTimer, isCustomSleepTimerMinutes, isSleepTimerActive } from './sleepTimer';
import { sleepTimerStore } from './sleepTimerStore';

/** Draws again every second while the timer runs. */
export function useSleepTimer() {
  const { timer: state, fading, arm, cancel } = useStore(sleepTimerStore);
  return {
    state,
    active: isSleepTimerActive(state),
    fading,
    /** The countdown, as in "29:59". */
    label: formatSleepTimer(state),
    custom: isCustomSleepTimerMinutes(state.minutes),
    arm,
    cancel,
  };
}

/** For who needs to know when it ends and not how long it is until then. */
export const useSleepTimerDeadline = (): number | null =>
  useStore(sleepTimerStore, (state) => state.timer.endsAt);
