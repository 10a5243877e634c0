import type { PlatformAdapters } from '../types';

/** The playback service that keeps audio going in the background is part of every build. */
export const ANDROID_BACKGROUND_PLAYBACK_READY = true;

export const androidMediaAdapter: PlatformAdapters['media'] = {
  backgroundPlaybackReady: ANDROID_BACKGROUND_PLAYBACK_READY,
  backgroundPlaybackBlockedReason: null,
  applyBackgroundPolicy: (engine) => engine,
};
