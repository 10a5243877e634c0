import { mediaFocus } from '@/core/media/mediaFocus';
import type { PlatformAdapters } from '../types';

export type AudioFocusChange = 'gained' | 'lost' | 'lost-transient' | 'lost-transient-can-duck';

/** The playback service that keeps audio going in the background is part of every build. */
export const ANDROID_BACKGROUND_PLAYBACK_READY = true;

/** What a player should do when the phone gives audio focus to somebody else, or back. */
export function androidFocusAction(change: AudioFocusChange): 'resume-allowed' | 'duck' | 'pause' {
  if (change === 'gained') return 'resume-allowed';
  return change === 'lost-transient-can-duck' ? 'duck' : 'pause';
}

export function releaseArbiterOnPermanentFocusLoss(change: AudioFocusChange): void {
  const owner = mediaFocus.owner();
  if (change === 'lost' && owner) mediaFocus.release(owner);
}

export const androidMediaAdapter: PlatformAdapters['media'] = {
  backgroundPlaybackReady: ANDROID_BACKGROUND_PLAYBACK_READY,
  backgroundPlaybackBlockedReason: null,
  applyBackgroundPolicy: (engine) => engine,
};
