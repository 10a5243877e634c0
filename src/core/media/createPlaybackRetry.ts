import { onlineManager } from '@tanstack/react-query';
import { nextStepAfterFailure } from './nextStepAfterFailure';

/** After a longer silence the user may be asleep. Do not start the music again. */
export const MAX_INTERRUPTION_MS = 5 * 60_000;

export interface PlaybackRetryOptions {
  queueLength(): number;
  /** Whether another track can be played offline. */
  hasOtherOnDevice(): boolean;
  retry(): void;
  playNextTrack(): void;
  giveUp(): void;
  /** False once the sleep timer has ended. */
  isWanted(): boolean;
  /** Whether timers are stopped. Retries then follow at once. */
  areTimersStopped(): boolean;
}

/**
 * Many users listen with closed eyes and do not see an error. So a failed track is retried with growing pauses and then
 * skipped, until the whole queue has failed. Offline, failures are not counted: the music continues with a track that
 * is on the device, or when the network returns.
 */
export function createPlaybackRetry(options: PlaybackRetryOptions) {
  /** Failures in a row, without a second of sound between them. */
  let failures = 0;
  /** When the music stopped, in epoch milliseconds. 0 while it plays. */
  let silentSince = 0;
  let pending: { timer: ReturnType<typeof setTimeout>; action(): void } | null = null;

  function cancelPending() {
    clearTimeout(pending?.timer);
    pending = null;
  }

  function reset() {
    cancelPending();
    failures = 0;
    silentSince = 0;
  }

  function runIfWanted(action: () => void) {
    cancelPending();
    if (options.isWanted() && Date.now() - silentSince <= MAX_INTERRUPTION_MS) action();
    else options.giveUp();
  }

  function wait(action: () => void, ms: number) {
    pending = { action, timer: setTimeout(() => runIfWanted(action), ms) };
  }

  return {
    onFailure(): void {
      cancelPending();
      silentSince ||= Date.now();
      if (!onlineManager.isOnline()) {
        if (options.hasOtherOnDevice()) runIfWanted(options.playNextTrack);
        // `retryNow` runs the retry when the network returns. After this time, `runIfWanted` gives up instead.
        else wait(options.retry, MAX_INTERRUPTION_MS + 1);
        return;
      }
      failures += 1;
      const step = nextStepAfterFailure(failures, options.queueLength());
      if (step.kind === 'give-up') options.giveUp();
      else if (step.kind === 'next-track') runIfWanted(options.playNextTrack);
      else if (step.afterMs === 0 || options.areTimersStopped()) runIfWanted(options.retry);
      else wait(options.retry, step.afterMs);
    },

    /** Call it when music plays, or when the user has given another command. */
    reset,

    /** Runs a pending retry at once, if the device is online. */
    retryNow(): void {
      if (pending && onlineManager.isOnline()) runIfWanted(pending.action);
    },
  };
}
