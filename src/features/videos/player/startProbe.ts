import type { PublicStaticResult } from '@/core/content/publicStatic';
import { services } from '@/core/services';
import { type ProbeVerdict, playbackPrefetchCache } from './playbackPrefetchCache';

/** Without a network, and from a host in trouble, nothing is heard about the file. */
function verdictOf(result: PublicStaticResult): ProbeVerdict {
  if (result.state !== 'unavailable') return 'available';
  const { reason, status } = result;
  if (status === undefined) return reason === 'invalid-url' ? 'unavailable' : 'unreached';
  return status === 429 || status >= 500 ? 'unreached' : 'unavailable';
}

/** Asks the files host whether the video can be played. Others can join in the meantime. */
export function startProbe(url: string, youtubeVideoId: string): Promise<ProbeVerdict> {
  const probe = services().publicStatic.probeVideo(url, youtubeVideoId);
  return playbackPrefetchCache.trackProbe(url, probe.then(verdictOf));
}
