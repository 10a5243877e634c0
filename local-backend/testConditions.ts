import type { ServerResponse } from 'node:http';
import { setTimeout } from 'node:timers/promises';
import type { Fault, NetworkConditions } from './control';

/** The faults and other conditions that a test has set with `createControl`. */
export function createTestConditions() {
  let faults: (Fault & { times: number })[] = [];
  let delays = new AbortController();
  const streams = new Set<ServerResponse>();
  let requestCount = 0;

  return {
    apiReachable: true,
    network: {} as NetworkConditions,
    minimumVersion: null as string | null,
    secureStoreWorks: true,

    /** Counts the request, and returns whether it is dropped. */
    dropsNext(): boolean {
      requestCount += 1;
      const { dropsEvery } = this.network;
      return dropsEvery !== undefined && requestCount % dropsEvery === 0;
    },

    add(fault: Fault): void {
      faults.push({ ...fault, times: fault.times ?? 1 });
    },
    clear(): void {
      faults = [];
      delays.abort();
      delays = new AbortController();
    },
    /** Ends early when the faults are cleared, and does not keep the process running. */
    delay: (ms: number): Promise<void> =>
      setTimeout(ms, undefined, { ref: false, signal: delays.signal }).catch(() => {}),
    /** The fault for this request, if there is one. Counts its remaining uses down. */
    take(target: string): Fault | undefined {
      const fault = faults.find(({ on }) =>
        on.startsWith('https://') ? target.startsWith(on) : target === on,
      );
      if (fault && --fault.times === 0) faults.splice(faults.indexOf(fault), 1);
      return fault;
    },

    watchStream(stream: ServerResponse): void {
      streams.add(stream);
      stream.on('close', () => streams.delete(stream));
    },
    cutStreams(): void {
      for (const stream of streams) stream.destroy();
    },
  };
}

export type TestConditions = ReturnType<typeof createTestConditions>;
