import { type PublicStaticResult, temporaryErrorFor } from '@/core/content/publicStatic';
import { services } from '@/core/services';
import { type ProbeVerdict, playbackPrefetchCache } from './playbackPrefetchCache';

/** Only a response of the host itself can mean that the file does not exist. */
function verdictOf(result: PublicStaticResult): ProbeVerdict {
  if (result.state !== 'unavailable') return 'available';
  return temporaryErrorFor(result) ? 'unreached' : 'unavailable';
}

/** Asks the file's host whether the video can be played. Other callers can join the running probe. */
export function startProbe(url: string, youtubeVideoId: string): Promise<ProbeVerdict> {
  const probe = services().publicStatic.probeVideo(url, youtubeVideoId);
  return playbackPrefetchCache.trackProbe(url, probe.then(verdictOf));
}
