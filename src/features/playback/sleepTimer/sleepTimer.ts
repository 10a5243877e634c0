/** The running timer as a value: every change makes a new one. */
export interface SleepTimerState {
  /** What the running timer was armed with; null while none runs. */
  minutes: number | null;
  /** The deadline in epoch milliseconds; null while no timer runs. */
  endsAt: number | null;
  /** The deadline as it was at first, which tells one timer from another also when the clock was set meanwhile. */
  name: number | null;
  /** A begun second counts as a whole one. */
  remainingSec: number;
  /** When the deadline was found to be reached. */
  firedAt: number | null;
}

export type SleepTimerAction =
  | { type: 'set'; minutes: unknown; now?: number }
  | { type: 'cancel' }
  | { type: 'tick'; now?: number }
  /** The phone's clock was put forward by so much, or back. */
  | { type: 'shift'; ms: number };

export const SLEEP_TIMER_OPTIONS = [15, 30, 45, 60] as const;
export const SLEEP_TIMER_MIN_MINUTES = 1;
export const SLEEP_TIMER_MAX_MINUTES = 480;
export const SLEEP_TIMER_RANGE_HINT = '1–480 分钟';

export const initialSleepTimer: SleepTimerState = {
  minutes: null,
  endsAt: null,
  name: null,
  remainingSec: 0,
  firedAt: null,
};

/** Whole minutes within the range, from a number or from what somebody typed; otherwise null. */
export function normalizeSleepTimerMinutes(value: unknown): number | null {
  const minutes = typeof value === 'string' && /^\d{1,4}$/.test(value.trim()) ? Number(value) : value;
  if (typeof minutes !== 'number' || !Number.isInteger(minutes)) return null;
  return minutes >= SLEEP_TIMER_MIN_MINUTES && minutes <= SLEEP_TIMER_MAX_MINUTES ? minutes : null;
}

export const isCustomSleepTimerMinutes = (minutes: number | null): minutes is number =>
  minutes !== null && !SLEEP_TIMER_OPTIONS.some((option) => option === minutes);

export const isSleepTimerActive = ({ endsAt, remainingSec }: SleepTimerState): boolean =>
  endsAt !== null && remainingSec > 0;

/** Returns the very same state where nothing changes, as for a duration that is refused. */
export function sleepTimerReducer(state: SleepTimerState, action: SleepTimerAction): SleepTimerState {
  switch (action.type) {
    case 'set': {
      const minutes = normalizeSleepTimerMinutes(action.minutes);
      if (minutes === null) return state;
      const endsAt = (action.now ?? Date.now()) + minutes * 60_000;
      return { minutes, endsAt, name: endsAt, remainingSec: minutes * 60, firedAt: null };
    }
    case 'cancel':
      return initialSleepTimer;
    case 'tick': {
      if (state.endsAt === null) return state;
      const now = action.now ?? Date.now();
      const remainingSec = Math.ceil((state.endsAt - now) / 1000);
      if (remainingSec <= 0) return { ...initialSleepTimer, firedAt: now };
      return remainingSec === state.remainingSec ? state : { ...state, remainingSec };
    }
    case 'shift':
      return state.endsAt === null ? state : { ...state, endsAt: state.endsAt + action.ms };
    default:
      return state;
  }
}

/** A moment by the phone's clock, which somebody may set, and by one that only runs on. */
export interface Moment {
  clock: number;
  steady: number;
}

/** The two clocks never agree to the millisecond. */
const TOLERANCE_MS = 2_000;

/**
 * By how much the phone's clock was set between two moments. While nothing plays the phone may sleep and the
 * steady clock with it: then it has only lost time, and what the phone's own clock says has passed.
 */
export function clockShift(before: Moment, now: Moment, wasAwake: boolean): number {
  const shift = now.clock - before.clock - (now.steady - before.steady);
  const isSet = shift < -TOLERANCE_MS || (wasAwake && shift > TOLERANCE_MS);
  return isSet ? Math.round(shift) : 0;
}

/** "29:59", or null while no timer runs. */
export function formatSleepTimer(state: SleepTimerState): string | null {
  if (!isSleepTimerActive(state)) return null;
  const seconds = String(state.remainingSec % 60).padStart(2, '0');
  return `${Math.floor(state.remainingSec / 60)}:${seconds}`;
}
