import { backgroundTimers } from '@/core/backgroundTimers';
import { PLAYBACK_PREPARE_STALL_MS } from '../members/playbackPrepareStall';

/** The first requests after a reconnect often fail. These retries need no tap, since the phone may be locked. */
const RETRIES_AFTER_RECONNECT_MS = [2_000, 10_000, 30_000];

/** Retries after a failure while the network was available. They are limited, because the video may be damaged. */
const RETRIES_AFTER_FAILURE_MS = [15_000, 45_000, 120_000];

interface FailedAddressOptions {
  /** Called when it is time to try again. */
  onRetry: () => void;
  /** If the host cannot be reached, every player fails, and the video may be fine. */
  isHostReachable: (uri: string) => Promise<boolean>;
  /** Called when the host can be reached, so that the fault has to be in the video. */
  onDamaged: () => void;
}

/** The address that could not be played. It gets no more players until the user or a timer retries it. */
export function createFailedAddress({ onRetry, isHostReachable, onDamaged }: FailedAddressOptions) {
  let failedUri: string | null = null;
  let damagedUri: string | null = null;
  let retryTimers: ReturnType<typeof setTimeout>[] = [];
  let newAddressTimer: ReturnType<typeof setTimeout> | undefined;

  function scheduleRetries(pauses: number[]) {
    retryTimers.forEach(backgroundTimers.clearTimeout);
    retryTimers = pauses.map((ms) => backgroundTimers.setTimeout(onRetry, ms));
  }

  async function checkHost(uri: string) {
    const isReachable = await isHostReachable(uri);
    if (!isReachable || uri !== failedUri) return;
    damagedUri = uri;
    onDamaged();
  }

  function clear() {
    backgroundTimers.clearTimeout(newAddressTimer);
    failedUri = null;
    damagedUri = null;
  }

  return {
    is: (uri: string | null) => uri !== null && uri === failedUri,
    isDamaged: (uri: string | null) => uri !== null && uri === damagedUri,

    set(uri: string): void {
      if (retryTimers.length === 0) scheduleRetries(RETRIES_AFTER_FAILURE_MS);
      failedUri = uri;
    },

    /**
     * Finds out whether the video is damaged. With `mayBeReplaced`, the caller is requesting another address, so this
     * waits: the server may return the same one again.
     */
    findCause(uri: string, mayBeReplaced: boolean): void {
      if (mayBeReplaced) {
        newAddressTimer = backgroundTimers.setTimeout(() => checkHost(uri), PLAYBACK_PREPARE_STALL_MS);
      } else checkHost(uri);
    },

    /** The address may have players again. */
    clear,

    retryAfterReconnect: () => scheduleRetries(RETRIES_AFTER_RECONNECT_MS),
    cancelRetries: () => scheduleRetries([]),

    /** Also ignores the result of a running check, which no longer matters to the caller. */
    stop(): void {
      scheduleRetries([]);
      clear();
    },
  };
}
