import { onlineManager } from '@tanstack/react-query';
import { nextStepAfterFailure } from './nextStepAfterFailure';

/** Whoever has lain in silence for longer is not to be woken by music. */
export const LONGEST_SILENCE_MS = 5 * 60_000;

export interface PerseveranceOptions {
  queueLength(): number;
  /** Whether another track plays without a network. */
  hasOtherOnDevice(): boolean;
  tryAgain(): void;
  playNextTrack(): void;
  giveUp(): void;
  /** Whether the listener still wants to hear something. */
  isWanted(): boolean;
  /** Whether timers stand still. The player's own tries are pause enough then. */
  isResting(): boolean;
}

/**
 * Closed eyes see no error: what does not play is tried again after growing pauses, then passed over, until the whole
 * queue has failed. Without a network nothing counts as a failure: it goes on with what is on the device, or when that
 * returns.
 */
export function createPlaybackRetry(options: PerseveranceOptions) {
  /** In a row, without a second of sound between. */
  let failures = 0;
  /** Epoch milliseconds; 0 while all is well. */
  let silentSince = 0;
  let waiting: { timer: ReturnType<typeof setTimeout>; act(): void } | null = null;

  function stopWaiting() {
    clearTimeout(waiting?.timer);
    waiting = null;
  }

  function settle() {
    stopWaiting();
    failures = 0;
    silentSince = 0;
  }

  function goOn(act: () => void) {
    stopWaiting();
    if (options.isWanted() && Date.now() - silentSince <= LONGEST_SILENCE_MS) act();
    else options.giveUp();
  }

  function wait(act: () => void, ms: number) {
    waiting = { act, timer: setTimeout(() => goOn(act), ms) };
  }

  return {
    onFailure(): void {
      stopWaiting();
      silentSince ||= Date.now();
      if (!onlineManager.isOnline()) {
        if (options.hasOtherOnDevice()) goOn(options.playNextTrack);
        else wait(options.tryAgain, LONGEST_SILENCE_MS + 1);
        return;
      }
      failures += 1;
      const step = nextStepAfterFailure(failures, options.queueLength());
      if (step.kind === 'give-up') options.giveUp();
      else if (step.kind === 'next-track') goOn(options.playNextTrack);
      else if (step.afterMs === 0 || options.isResting()) goOn(options.tryAgain);
      else wait(options.tryAgain, step.afterMs);
    },

    /** Call it when music plays, or when somebody has decided otherwise. */
    settle,

    /** Does at once what it waits for. */
    hurry(): void {
      if (waiting && onlineManager.isOnline()) goOn(waiting.act);
    },
  };
}
