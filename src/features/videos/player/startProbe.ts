import { services } from '@/core/services';
import { type ProbeVerdict, playbackPrefetchCache } from './playbackPrefetchCache';

/** Asks the files host whether the video can be played. Others can join in the meantime. */
export function startProbe(url: string, youtubeVideoId: string): Promise<ProbeVerdict> {
  const probe = services().publicStatic.probeVideo(url, youtubeVideoId);
  return playbackPrefetchCache.trackProbe(
    url,
    probe.then(({ state }) => (state === 'available' ? 'available' : 'unavailable')),
  );
}
