import { createStore } from 'zustand/vanilla';
import type { AudioEngine } from '@/core/media/types';
import { createListeners } from './listeners';
import { clockShift, initialSleepTimer, type SleepTimerState, sleepTimerReducer } from './sleepTimer';

export const SLEEP_TICK_MS = 1000;
export const SLEEP_FADE_STEPS = 8;
export const SLEEP_FADE_STEP_MS = 250;

/**
 * The check may come long after the deadline, because phones stop timers while nothing plays. What starts later than
 * this was started by the user. What starts earlier may have been continued by the phone after a call, so it is stopped.
 */
const MAX_LATE_MS = 30 * 60_000;

export interface SleepTimerStoreState {
  timer: SleepTimerState;
  /** The time is up, and the volume is being lowered. */
  fading: boolean;
  arm(minutes: unknown): 'armed' | 'invalid-duration';
  cancel(): void;
  /** Updates the countdown from the clock. May be called at any time. */
  evaluate(): void;
}

export interface SleepTimerDevice {
  audio(): AudioEngine | null;
  onForeground(listener: () => void): () => void;
}

const noop = () => {};

export function createSleepTimer({ audio, onForeground }: SleepTimerDevice) {
  const stopSinks = createListeners<[]>();
  const metadataSinks = createListeners<[endsAt: number | null]>();
  const playbackSources = createListeners<[], boolean>();

  const hasActivePlayback = () =>
    playbackSources.someReturnTrue() || audio()?.getSnapshot().status === 'playing';
  const checkNow = () => ({
    clock: Date.now(),
    monotonic: performance.now(),
    isPlaying: hasActivePlayback(),
  });
  let lastCheck = { clock: 0, monotonic: 0, isPlaying: false };

  let stopWatching = noop;
  let stopFading = noop;

  /**
   * Calls `action` regularly. Android stops timers while the screen is off, and browsers slow them down. But a playing
   * audio player still reports its progress, so `action` also runs after each report.
   */
  function callRegularly(action: () => void, everyMs: number): () => void {
    let isActive = true;
    const callAction = () => {
      if (isActive) action();
    };
    const timer = setInterval(callAction, everyMs);
    // The engine is still updating itself when it calls this listener. Wait until it has finished.
    const unsubscribe = audio()?.subscribe(() => void Promise.resolve().then(callAction));
    return () => {
      isActive = false;
      clearInterval(timer);
      unsubscribe?.();
    };
  }

  function watch(): () => void {
    const { evaluate } = store.getState();
    const stopCalls = callRegularly(evaluate, SLEEP_TICK_MS);
    const stopListening = onForeground(evaluate);
    return () => {
      stopCalls();
      stopListening();
    };
  }

  /**
   * The user chose a duration, not a time of day. If the phone's clock is changed, move the deadline by the same
   * amount.
   */
  function followClock() {
    const before = lastCheck;
    lastCheck = checkNow();
    const ms = clockShift(before, lastCheck, before.isPlaying && lastCheck.isPlaying);
    if (ms === 0) return;
    const timer = sleepTimerReducer(store.getState().timer, { type: 'shift', ms });
    store.setState({ timer });
    metadataSinks.notify(timer.endsAt);
  }

  function fadeOut(engine: AudioEngine) {
    const startedAt = performance.now();
    let step = 0;
    engine.setVolume(1);
    store.setState({ fading: true });

    const stopCalls = callRegularly(() => {
      // The volume follows the time, not the number of calls: late calls must not make the fade longer.
      const due = Math.round((performance.now() - startedAt) / SLEEP_FADE_STEP_MS);
      if (due <= step) return;
      step = due;
      if (step < SLEEP_FADE_STEPS) {
        engine.setVolume((SLEEP_FADE_STEPS - step) / SLEEP_FADE_STEPS);
        return;
      }
      engine.pause();
      stopFading();
      store.setState({ fading: false });
    }, SLEEP_FADE_STEP_MS);

    stopFading = () => {
      stopFading = noop;
      stopCalls();
      engine.setVolume(1);
    };
  }

  function replaceTimer(timer: SleepTimerState) {
    stopWatching();
    stopFading();
    store.setState({ timer, fading: false });
    metadataSinks.notify(timer.endsAt);
  }

  const store = createStore<SleepTimerStoreState>()((set, get) => ({
    timer: initialSleepTimer,
    fading: false,

    arm(minutes) {
      const { timer } = get();
      const next = sleepTimerReducer(timer, { type: 'set', minutes });
      if (next === timer) return 'invalid-duration';
      replaceTimer(next);
      lastCheck = checkNow();
      stopWatching = watch();
      return 'armed';
    },

    cancel: () => replaceTimer(initialSleepTimer),

    evaluate() {
      const wasPlaying = lastCheck.isPlaying;
      followClock();
      const { timer } = get();
      const next = sleepTimerReducer(timer, { type: 'tick' });
      if (next === timer) return;
      set({ timer: next });
      if (next.firedAt === null) return;
      metadataSinks.notify(null);
      stopWatching();
      const isStartedByUser = !wasPlaying && next.firedAt - (timer.endsAt ?? 0) >= MAX_LATE_MS;
      // If no video plays, the sinks may still stop one that waits for the network.
      if (!isStartedByUser || !playbackSources.someReturnTrue()) stopSinks.notify();
      const engine = audio();
      if (!engine) return;
      const isPlaying = ['loading', 'playing'].includes(engine.getSnapshot().status);
      // Without this, the phone may continue the music after a call.
      if (!isPlaying) engine.pause();
      else if (!isStartedByUser) fadeOut(engine);
    },
  }));

  return {
    store,

    /** Registers a function that stops a player when the time is up. */
    registerSink: stopSinks.add,

    /** Calls `show` with the deadline now and after each change. The deadline is null while no timer is running. */
    registerMetadataSink(show: (endsAt: number | null) => void) {
      const unregister = metadataSinks.add(show);
      try {
        show(store.getState().timer.endsAt);
      } catch {}
      return unregister;
    },

    /** The automatic timer is only set if one of the registered functions returns true, or music is playing. */
    registerPlaybackSource: playbackSources.add,

    hasActivePlayback,
  };
}
