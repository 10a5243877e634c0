import type { AudioBackend, AudioBackendPlayer } from './types';

const UPDATE_INTERVAL_MS = 500;

// Loaded with the first sound.
const audio = () => require('expo-audio') as typeof import('expo-audio');

function createPlayer(): AudioBackendPlayer {
  const player = audio().createAudioPlayer(null, { updateInterval: UPDATE_INTERVAL_MS });
  return {
    play: () => player.play(),
    pause: () => player.pause(),
    seekTo: (seconds) => player.seekTo(seconds),
    replace: (uri) => player.replace({ uri }),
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
        // In the browser a status counts as paused until the first sound is out, while the player itself knows better.
        const starting = player.playing && !status.didJustFinish && !status.error;
        listener({ ...status, playing: status.playing || starting });
      }),
  };
}

export const createPlatformAudioBackend = (): AudioBackend => ({
  createPlayer,
  setAudioMode: async (mode) => audio().setAudioModeAsync(mode),
});
