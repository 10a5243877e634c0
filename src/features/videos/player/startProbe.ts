import { type PublicStaticResult, temporaryErrorFor } from '@/core/content/publicStatic';
import { services } from '@/core/services';
import { type ProbeVerdict, playbackPrefetchCache } from './playbackPrefetchCache';

/** Only the host itself can say that there is no such file. */
function verdictOf(result: PublicStaticResult): ProbeVerdict {
  if (result.state !== 'unavailable') return 'available';
  return temporaryErrorFor(result) ? 'unreached' : 'unavailable';
}

/** Asks the files host whether the video can be played. Others can join in the meantime. */
export function startProbe(url: string, youtubeVideoId: string): Promise<ProbeVerdict> {
  const probe = services().publicStatic.probeVideo(url, youtubeVideoId);
  return playbackPrefetchCache.trackProbe(url, probe.then(verdictOf));
}
