import type { VideoPlayer } from 'expo-video';

export type VideoAudioSession = Pick<
  VideoPlayer,
  'audioMixingMode' | 'staysActiveInBackground' | 'showNowPlayingNotification'
>;

export const VIDEO_AUDIO_SESSION: VideoAudioSession = {
  audioMixingMode: 'auto',
  staysActiveInBackground: false,
  showNowPlayingNotification: false,
};

export const videoAudioSession = ({ background }: { background: boolean }): VideoAudioSession => ({
  ...VIDEO_AUDIO_SESSION,
  staysActiveInBackground: background,
  showNowPlayingNotification: background,
});

/** A property that the player rejects keeps its value. */
export function applyVideoAudioSession(player: VideoAudioSession, options = { background: false }): void {
  for (const [property, value] of Object.entries(videoAudioSession(options))) {
    try {
      Object.assign(player, { [property]: value });
    } catch {}
  }
}
