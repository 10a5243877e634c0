import { type ProbeVerdict, playbackPrefetchCache } from '../playbackPrefetchCache';
import { videoTrace } from '../playbackTrace';
import { startProbe } from '../startProbe';

interface PublicVideo {
  uri: string;
  publicVideoId: string;
  role: 'active' | 'next';
}

/** Lets a public video through once its file is known to be there. */
export function createProbeGate(onVerdict: () => void) {
  let watched: string | null = null;
  /** Stays while the address does: a verdict that grows old in the cache stops no video that plays. */
  let known: { uri: string; state: ProbeVerdict | 'checking' } | null = null;
  /** The viewer's retry wants to see for itself, and so do all probes after it. */
  let isRetried = false;
  let latestRun = 0;

  async function probe({ uri, publicVideoId, role }: PublicVideo) {
    latestRun += 1;
    const run = latestRun;
    const since = Date.now();
    const joined = isRetried ? undefined : playbackPrefetchCache.joinProbe(uri);
    const state = await (joined ?? startProbe(uri, publicVideoId));
    if (run !== latestRun) return;
    known = { uri, state };
    const [ms, hit, ok] = [Date.now() - since, joined !== undefined, state === 'available'];
    videoTrace({ pageId: publicVideoId, kind: 'probe', ms, hit, ok, role });
    onVerdict();
  }

  return {
    /** Called on every change, with null while the stage wants no player. */
    watch(video: PublicVideo | null): void {
      if ((video?.uri ?? null) === watched) return;
      watched = video?.uri ?? null;
      latestRun += 1;
      if (!video) return;
      const { uri, publicVideoId, role } = video;
      const state = isRetried ? undefined : playbackPrefetchCache.readProbe(uri);
      if (!state) {
        probe(video);
        return;
      }
      known = { uri, state };
      videoTrace({ pageId: publicVideoId, kind: 'probe', ms: 0, hit: true, ok: state === 'available', role });
    },

    stateOf: (uri: string) => (known?.uri === uri ? known.state : undefined),

    retry(video: PublicVideo): void {
      isRetried = true;
      playbackPrefetchCache.forgetProbe(video.uri);
      known = { uri: video.uri, state: 'checking' };
      probe(video);
    },

    /** The network is back: a host that could not be reached is asked again. */
    reconnect(video: PublicVideo | null): void {
      if (!video || video.uri !== watched || known?.uri !== watched || known.state !== 'unreached') return;
      known = { uri: video.uri, state: 'checking' };
      probe(video);
    },
  };
}
