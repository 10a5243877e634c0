import type { AudioPlayer } from 'expo-audio';
import { runningSystem } from './runningSystem';

/**
 * Whether a player that loads another source plays it, unless it was paused meanwhile. On an iPhone and in a
 * browser each source has to be started.
 */
export const remembersPause = runningSystem.os === 'android';

/**
 * A player without a source, which reports so often how it stands. Its package is loaded with the first sound, and
 * leaves something to do on every phone.
 */
export function createAudioPlayer(updateInterval: number): AudioPlayer {
  const audio = require('expo-audio') as typeof import('expo-audio');
  // An iPhone's player that stops would else silence a video that has taken over, and the next track behind a locked
  // screen.
  const player = audio.createAudioPlayer(null, { updateInterval, keepAudioSessionActive: true });
  appearOnce(player);
  if (runningSystem.os === 'android') keepSound(player);
  return player;
}

/** Android's settings list the music's controls among the notifications, where they would have the id for a name. */
export function nameMusicControls(): void {
  if (runningSystem.os !== 'android') return;
  const { AndroidImportance, setNotificationChannelAsync } =
    require('expo-notifications') as typeof import('expo-notifications');
  const channel = { name: '音乐播放', importance: AndroidImportance.LOW };
  setNotificationChannelAsync('expo_audio_channel', channel).catch(() => {});
}

/**
 * Each time a player is shown on the lock screen, it gets new controls there. Android does not bear two of them at a
 * time and ends the app, and an iPhone's headphones would press both. There a player that leaves does not take its own
 * controls away, but switches off those of a video: once shown, it stays.
 */
function appearOnce(player: AudioPlayer) {
  const { setActiveForLockScreen } = player;
  let isShown = false;
  player.setActiveForLockScreen = (active, metadata, controls) => {
    if (isShown && active && metadata) {
      player.updateLockScreenMetadata(metadata);
      return;
    }
    if (!active && runningSystem.os === 'ios') return;
    setActiveForLockScreen.call(player, active, metadata, controls);
    isShown = active;
  };
}

/**
 * Android gives the sound back to other apps whenever the player has to load, as after each seek, and asks for it again
 * only when it is told to play. Whoever starts it on the lock screen does not say that either.
 */
function keepSound(player: AudioPlayer) {
  let wasHeard = false;
  player.addListener('playbackStatusUpdate', ({ playing, isBuffering }) => {
    const isHeard = playing && !isBuffering;
    try {
      // Since it said so, it may have been paused, or released.
      if (isHeard && !wasHeard && player.playing) player.play();
    } catch {}
    wasHeard = isHeard;
  });
}
