import { callServer } from '@/core/callServer';
import { type PublicStaticResult, temporaryErrorFor } from '@/core/content/publicStatic';
import { isTemporary } from '@/core/operations';
import { services } from '@/core/services';
import { type ProbeVerdict, playbackPrefetchCache } from './playbackPrefetchCache';

const isServerReachable = (): Promise<boolean> =>
  callServer('getProductVersion', {}).then(
    () => true,
    (error) => !isTemporary(error),
  );

/**
 * Only a response of the host itself can mean that the file does not exist. A web page instead of the video may come
 * from a WiFi that requires a sign-in, but then the app's server cannot be reached either.
 */
async function verdictOf(result: PublicStaticResult): Promise<ProbeVerdict> {
  if (result.state !== 'unavailable') return 'available';
  if (!temporaryErrorFor(result)) return 'unavailable';
  const isOtherPage = result.reason === 'portal' || result.reason === 'redirect-rejected';
  return isOtherPage && (await isServerReachable()) ? 'unavailable' : 'unreached';
}

/** Asks the file's host whether the video can be played. Other callers can join the running probe. */
export function startProbe(url: string, youtubeVideoId: string): Promise<ProbeVerdict> {
  const probe = services().publicStatic.probeVideo(url, youtubeVideoId);
  return playbackPrefetchCache.trackProbe(url, probe.then(verdictOf));
}
