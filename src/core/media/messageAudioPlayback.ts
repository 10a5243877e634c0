import { createMessagePlayer } from '@/core/platform/audioPlayer';
import { openableUrl } from '@/core/platform/files';
import { acquireMessageAudioFocus, type MediaLease } from './mediaLeases';

/** How long audio in a message may take to load after the user has started it. */
export const MESSAGING_AUDIO_LOAD_TIMEOUT_MS = 8000;
const UPDATE_INTERVAL_MS = 200;

export interface MessageAudioStatus {
  playing: boolean;
  currentTimeSec: number;
  durationSec: number;
  loaded: boolean;
  finished: boolean;
  error: string | null;
}

export interface MessageAudioPlayback {
  play(): void;
  pause(): void;
  /** Calls the listener at once with the current status. */
  subscribe(listener: (status: MessageAudioStatus) => void): () => void;
  dispose(): void;
}

const finiteOrZero = (seconds: number) => (Number.isFinite(seconds) ? seconds : 0);

/** Plays an audio file of a message. Other media pause when it starts, and it pauses when they start. */
export function createAudioPlayback(uri: string): MessageAudioPlayback {
  const player = createMessagePlayer(UPDATE_INTERVAL_MS);
  const listeners = new Set<(status: MessageAudioStatus) => void>();
  let lease: MediaLease | null = null;
  let error: string | null = null;
  let playsWhenLoaded = false;
  /** The position alone does not tell this: an iPhone's player stops a moment before the end of the file. */
  let hasFinished = false;
  let isDisposed = false;
  let loadTimer: ReturnType<typeof setTimeout> | undefined;

  function currentStatus(): MessageAudioStatus {
    const currentTimeSec = finiteOrZero(player.currentTime);
    const durationSec = finiteOrZero(player.duration);
    return {
      playing: player.playing,
      currentTimeSec,
      durationSec,
      loaded: player.isLoaded || durationSec > 0,
      // Headphones may have started it again.
      finished: hasFinished && currentTimeSec > durationSec - 1,
      error,
    };
  }

  function releaseFocus() {
    lease?.release();
    lease = null;
  }

  function stopWaiting() {
    clearTimeout(loadTimer);
    loadTimer = undefined;
  }

  function publish() {
    const status = currentStatus();
    if (status.loaded || status.error) stopWaiting();
    for (const listener of [...listeners]) listener(status);
    if (isDisposed) return;
    if (status.finished || status.error) {
      playsWhenLoaded = false;
      releaseFocus();
    } else if (status.loaded && playsWhenLoaded) {
      playsWhenLoaded = false;
      player.play();
    }
  }

  const subscription = player.addListener('playbackStatusUpdate', (update) => {
    error ??= update.error || null;
    hasFinished ||= update.didJustFinish;
    publish();
  });
  openableUrl(uri)
    .catch(() => uri)
    .then((url) => {
      if (!isDisposed) player.replace({ uri: url });
    });

  return {
    play() {
      releaseFocus();
      const taken = acquireMessageAudioFocus(() => {
        playsWhenLoaded = false;
        player.pause();
        lease = null;
      });
      lease = taken;
      const { finished, loaded } = currentStatus();
      if (finished) {
        hasFinished = false;
        player.seekTo(0).then(
          () => {
            if (!isDisposed && taken.isCurrent()) player.play();
          },
          () => {},
        );
      } else if (loaded) {
        player.play();
      } else {
        playsWhenLoaded = true;
        if (error) return;
        loadTimer ??= setTimeout(() => {
          error = 'audio source load timed out';
          player.pause();
          publish();
        }, MESSAGING_AUDIO_LOAD_TIMEOUT_MS);
      }
    },

    pause() {
      playsWhenLoaded = false;
      player.pause();
      releaseFocus();
    },

    subscribe(listener) {
      listeners.add(listener);
      publish();
      return () => {
        listeners.delete(listener);
      };
    },

    dispose() {
      if (isDisposed) return;
      isDisposed = true;
      stopWaiting();
      player.pause();
      releaseFocus();
      subscription.remove();
      player.remove();
      player.release();
      listeners.clear();
    },
  };
}
