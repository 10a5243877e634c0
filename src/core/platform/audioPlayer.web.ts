import { type AudioPlayer, createAudioPlayer as createPlayer } from 'expo-audio';

export const keepsPlayingNewSource = false;

/**
 * The package creates a new `<audio>` element for every source. Safari starts a new element only after a touch, so the
 * music would stop after each track. This player keeps its first element.
 */
export function createAudioPlayer(updateInterval: number): AudioPlayer {
  const player = createPlayer(null, { updateInterval });
  const { play } = player;
  const { media } = player as unknown as { media: HTMLAudioElement };
  // Some browsers start the first sound only after a touch. The package would report that as a failure, and the app would
  // skip the track. Without that report, the track is paused, and the user can start it.
  media.play = () => HTMLAudioElement.prototype.play.call(media).catch(() => {});
  // After "back" from another site, Safari loads the track again and would play it from the start.
  let positionSec = 0;
  media.addEventListener('timeupdate', () => {
    if (media.readyState !== HTMLMediaElement.HAVE_NOTHING) positionSec = media.currentTime;
  });
  media.addEventListener('emptied', () => {
    if (positionSec > 0 && media.currentTime === 0) media.currentTime = positionSec;
  });
  player.play = () => {
    // The media controls call `play` directly. As on phones, it has to load a source again that failed before.
    if (media.error) {
      positionSec = 0;
      media.load();
    }
    play.call(player);
  };
  player.replace = (source) => {
    positionSec = 0;
    media.src = (source as { uri: string }).uri;
    // A seek that was still waiting for the previous source would otherwise apply to this one.
    media.currentTime = 0;
    // Until this source has loaded, the media controls would show the position in the previous one.
    navigator.mediaSession?.setPositionState();
  };
  return player;
}

/** In a browser, a message plays on while its tab is hidden. */
export const createMessagePlayer = createAudioPlayer;

export const nameMusicControls = (): void => {};
