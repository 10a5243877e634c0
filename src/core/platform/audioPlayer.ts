import type { AudioPlayer } from 'expo-audio';

/** A player without a source, which reports so often how it stands. Its package is loaded with the first sound. */
export const createAudioPlayer = (updateInterval: number): AudioPlayer =>
  (require('expo-audio') as typeof import('expo-audio')).createAudioPlayer(null, { updateInterval });
