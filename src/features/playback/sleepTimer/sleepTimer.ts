export interface SleepTimerState {
  /** The chosen duration, or null while no timer is running. */
  minutes: number | null;
  /** The deadline in epoch milliseconds, or null while no timer is running. */
  endsAt: number | null;
  /** Identifies the timer. It is the first deadline, and unlike `endsAt` it does not change with the phone's clock. */
  id: number | null;
  /** Rounded up. */
  remainingSec: number;
  /** When the timer ended, in epoch milliseconds. */
  firedAt: number | null;
}

export type SleepTimerAction =
  | { type: 'set'; minutes: unknown; now?: number }
  | { type: 'cancel' }
  | { type: 'tick'; now?: number }
  /** The phone's clock was changed by this much. */
  | { type: 'shift'; ms: number };

export const SLEEP_TIMER_OPTIONS = [15, 30, 45, 60] as const;
export const SLEEP_TIMER_MIN_MINUTES = 1;
export const SLEEP_TIMER_MAX_MINUTES = 480;
export const SLEEP_TIMER_RANGE_HINT = '1–480 分钟';

export const initialSleepTimer: SleepTimerState = {
  minutes: null,
  endsAt: null,
  id: null,
  remainingSec: 0,
  firedAt: null,
};

/** Accepts a number or typed text. Returns null unless it is a whole number of minutes within the range. */
export function normalizeSleepTimerMinutes(value: unknown): number | null {
  const minutes = typeof value === 'string' && /^\d{1,4}$/.test(value.trim()) ? Number(value) : value;
  if (typeof minutes !== 'number' || !Number.isInteger(minutes)) return null;
  return minutes >= SLEEP_TIMER_MIN_MINUTES && minutes <= SLEEP_TIMER_MAX_MINUTES ? minutes : null;
}

export const isCustomSleepTimerMinutes = (minutes: number | null): minutes is number =>
  minutes !== null && !SLEEP_TIMER_OPTIONS.some((option) => option === minutes);

export const isSleepTimerActive = ({ endsAt, remainingSec }: SleepTimerState): boolean =>
  endsAt !== null && remainingSec > 0;

/** Returns the same object if nothing changes, for example for an invalid duration. */
export function sleepTimerReducer(state: SleepTimerState, action: SleepTimerAction): SleepTimerState {
  switch (action.type) {
    case 'set': {
      const minutes = normalizeSleepTimerMinutes(action.minutes);
      if (minutes === null) return state;
      const endsAt = (action.now ?? Date.now()) + minutes * 60_000;
      return { minutes, endsAt, id: endsAt, remainingSec: minutes * 60, firedAt: null };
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

/** The same moment on two clocks: the phone's clock, which can be changed, and the monotonic one, which cannot. */
export interface Moment {
  clock: number;
  monotonic: number;
}

/** Smaller differences between the clocks are ignored. */
const TOLERANCE_MS = 2_000;

/**
 * By how much the phone's clock was changed between two moments. If nothing was playing, the phone may have slept, and
 * the monotonic clock stops during sleep. A phone's clock that is ahead then only means that time has passed.
 */
export function clockShift(before: Moment, now: Moment, wasAwake: boolean): number {
  const shift = now.clock - before.clock - (now.monotonic - before.monotonic);
  const isSet = shift < -TOLERANCE_MS || (wasAwake && shift > TOLERANCE_MS);
  return isSet ? Math.round(shift) : 0;
}

/** For example "29:59", or null while no timer is running. */
export function formatSleepTimer(state: SleepTimerState): string | null {
  if (!isSleepTimerActive(state)) return null;
  const seconds = String(state.remainingSec % 60).padStart(2, '0');
  return `${Math.floor(state.remainingSec / 60)}:${seconds}`;
}
