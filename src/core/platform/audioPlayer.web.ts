import { type AudioPlayer, type AudioSource, createAudioPlayer as createPlayer } from 'expo-audio';

export const keepsPlayingNewSource = false;

/**
 * Some browsers start a sound only after a touch. The package would report that as a failure, and the app would skip the
 * track. Without that report, the track is paused, and the user can start it.
 */
export function createAudioPlayer(updateInterval: number): AudioPlayer {
  const player = createPlayer(null, { updateInterval });
  const { play } = player;
  const internals = player as unknown as { media: HTMLAudioElement; src: AudioSource };
  player.play = () => {
    // The media controls call `play` directly. As on phones, it has to load a source again that failed before.
    if (internals.media.error) player.replace(internals.src);
    // The package creates a new element for every source.
    const { media } = internals;
    media.play = () => HTMLAudioElement.prototype.play.call(media).catch(() => {});
    play.call(player);
  };
  return player;
}

/** In a browser, a message plays on while its tab is hidden. */
export const createMessagePlayer = createAudioPlayer;

export const nameMusicControls = (): void => {};
