import type { PlatformAdapters } from '../types';

/** Every build contains the service that plays audio in the background. */
export const ANDROID_BACKGROUND_PLAYBACK_READY = true;

export const androidMediaAdapter: PlatformAdapters['media'] = {
  backgroundPlaybackReady: ANDROID_BACKGROUND_PLAYBACK_READY,
  backgroundPlaybackBlockedReason: null,
  applyBackgroundPolicy: (engine) => engine,
};
