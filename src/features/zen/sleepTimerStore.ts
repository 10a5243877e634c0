import { create } from 'zustand';

interface SleepTimerStoreState {
  /** `endsAt` is null while no timer runs. */
  timer: { endsAt: number | null };
}

/** The one sleep timer of the app. */
export const sleepTimerStore = create<SleepTimerStoreState>()(() => ({ timer: { endsAt: null } }));
