import type { AudioBackend, AudioBackendPlayer, AudioPlayerStatus } from '@/core/media/types';

/** A device whose audio player does nothing by itself. `report` sends its status to the app. */
export function createAudioDevice(methods: Partial<AudioBackendPlayer> = {}) {
  const device = {
    report(_: Partial<AudioPlayerStatus>) {},
    backend: {
      async setAudioMode() {},
      createPlayer: () => ({
        play() {},
        continuePlaying() {},
        pause() {},
        stayPaused() {},
        async seekTo() {},
        replace() {},
        remove() {},
        setVolume() {},
        setActiveForLockScreen() {},
        updateLockScreenMetadata() {},
        addListener(_, listener) {
          const status = {
            currentTime: 0,
            duration: 60,
            playing: false,
            paused: false,
            didJustFinish: false,
          };
          device.report = (changes) => listener({ ...status, ...changes });
          return { remove() {} };
        },
        ...methods,
      }),
    } satisfies AudioBackend,
  };
  return device;
}
