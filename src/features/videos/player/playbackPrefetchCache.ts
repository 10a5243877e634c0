export const PROBE_TTL_MS = 300_000;
export const PREFETCH_CACHE_MAX_ENTRIES = 48;
/** A probe that takes longer than this is considered lost. */
export const PROBE_INFLIGHT_MAX_MS = 60_000;

/** For measurements, preloading (`resolve`) and the cache (`reuse`) can be turned off here. */
export const PLAYBACK_PREFETCH_LAYERS = { resolve: true, reuse: true };

/** Whether a public video file can be played. "unreached": its host has not given a definite response. */
export type ProbeVerdict = 'available' | 'unavailable' | 'unreached';

/** The results of probes, by the address of the video file. */
export function createPlaybackPrefetchCache() {
  let identity = 'anonymous';
  /** The oldest entry comes first. */
  const verdicts = new Map<string, { verdict: ProbeVerdict; at: number }>();
  const running = new Map<string, { promise: Promise<ProbeVerdict>; at: number }>();

  /** Returns the entry, or deletes it if it is too old. */
  function fresh<Entry extends { at: number }>(
    entries: Map<string, Entry>,
    url: string,
    maxAgeMs: number,
    now: number,
  ): Entry | undefined {
    const entry = PLAYBACK_PREFETCH_LAYERS.reuse ? entries.get(url) : undefined;
    if (!entry || now - entry.at < maxAgeMs) return entry;
    entries.delete(url);
  }

  const cache = {
    /** Clears the cache when the user changes. */
    setIdentity(next: string): void {
      if (next === identity) return;
      identity = next;
      cache.clear();
    },

    readProbe: (url: string, now = Date.now()): ProbeVerdict | undefined =>
      fresh(verdicts, url, PROBE_TTL_MS, now)?.verdict,

    writeProbe(url: string, verdict: ProbeVerdict, at = Date.now()): void {
      verdicts.delete(url);
      verdicts.set(url, { verdict, at });
      for (const oldest of verdicts.keys()) {
        if (verdicts.size <= PREFETCH_CACHE_MAX_ENTRIES) return;
        verdicts.delete(oldest);
      }
    },

    joinProbe: (url: string, now = Date.now()): Promise<ProbeVerdict> | undefined =>
      fresh(running, url, PROBE_INFLIGHT_MAX_MS, now)?.promise,

    /**
     * Lets other callers join the probe. Stores its result if it is definite, unless the file was forgotten in the
     * meantime.
     */
    async trackProbe(url: string, probe: Promise<ProbeVerdict>, at = Date.now()): Promise<ProbeVerdict> {
      const entry = { promise: probe, at };
      running.set(url, entry);
      try {
        const verdict = await probe;
        if (verdict !== 'unreached' && running.get(url) === entry) cache.writeProbe(url, verdict);
        return verdict;
      } finally {
        if (running.get(url) === entry) running.delete(url);
      }
    },

    forgetProbe(url: string): void {
      verdicts.delete(url);
      running.delete(url);
    },

    clear(): void {
      verdicts.clear();
      running.clear();
    },

    size: () => verdicts.size,
  };
  return cache;
}

/** Shared by preloading and playback, so that a file is not probed twice in a row. */
export const playbackPrefetchCache = createPlaybackPrefetchCache();
