import type { PlatformAdapters } from '../types';

/** The playback service that keeps audio going in the background is part of every build. */
export const androidMediaAdapter: PlatformAdapters['media'] = { backgroundPlaybackReady: true };
