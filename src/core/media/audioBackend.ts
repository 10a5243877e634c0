import { createAudioPlayer, nameMusicControls, remembersPause } from '@/core/platform/audioPlayer';
import type { AudioBackend, AudioBackendPlayer } from './types';

const UPDATE_INTERVAL_MS = 500;
/** An iPhone's player stops at its end a moment before it says that it has finished. */
const END_SEC = 0.25;

// Loaded with the first sound.
const audio = () => require('expo-audio') as typeof import('expo-audio');

function createPlayer(): AudioBackendPlayer {
  const player = createAudioPlayer(UPDATE_INTERVAL_MS);
  nameMusicControls();
  let isWanted = false;
  /** What the player was to play cannot be played. */
  let hasFailed = false;
  return {
    play() {
      isWanted = true;
      player.play();
    },
    playOn() {
      isWanted = true;
      if (!remembersPause) player.play();
    },
    pause() {
      isWanted = false;
      player.pause();
    },
    seekTo: (seconds) => player.seekTo(seconds),
    replace(uri) {
      hasFailed = false;
      player.replace({ uri });
    },
    remove() {
      player.remove();
      player.release();
    },
    setVolume(volume) {
      player.volume = volume;
    },
    setActiveForLockScreen: (active, metadata, controls) =>
      player.setActiveForLockScreen(active, metadata, controls),
    updateLockScreenMetadata: (metadata) => player.updateLockScreenMetadata(metadata),
    addListener: (event, listener) =>
      player.addListener(event, (status) => {
        hasFailed ||= Boolean(status.error);
        const isOver = status.didJustFinish || hasFailed;
        // A status says that nothing plays until the first sound is out, and whenever more has to load. The
        // player itself knows better, a phone's only once it has loaded.
        const isLoading = isWanted && !status.isLoaded;
        const playing = status.playing || (!isOver && (isLoading || !player.paused));
        const isReady = status.isLoaded && !status.didJustFinish && !status.error && !player.isBuffering;
        const isAtEnd = status.duration > 0 && status.duration - status.currentTime < END_SEC;
        listener({ ...status, playing, paused: isReady && !isAtEnd && !playing && player.paused });
      }),
  };
}

export const createPlatformAudioBackend = (): AudioBackend => ({
  createPlayer,
  setAudioMode: async (mode) => audio().setAudioModeAsync(mode),
});
