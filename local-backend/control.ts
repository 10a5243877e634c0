import type { OperationId } from '@/core/operations/registry';
import type { Mail } from './outbox';

export interface Fault {
  /** An operation, or the beginning of an https address on one of the other hosts. */
  on: OperationId | `https://${string}`;
  /** How many answers it spoils: one, if not said. */
  times?: number;
  delayMs?: number;
  /** Answers with this status instead of doing anything. */
  status?: number;
  code?: string;
  message?: string;
  /** `retryAfterSeconds` in here is sent as the header too. */
  details?: Record<string, unknown>;
  /** Breaks the connection: before anything happened, or after the work was done so that only the answer is lost. */
  drop?: 'request' | 'answer';
}

export interface LoggedRequest {
  /** The operation's id, the https address on another host, or null for a path that no operation has. */
  target: string | null;
  method: string;
  path: string;
  /** 0 when the connection was dropped. */
  status: number;
  durationMs: number;
  requestId: string;
  hadToken: boolean;
}

/** All that the local backend does on request, over HTTP as POST /__control/<name> with the argument as JSON. */
export interface Control {
  fault(fault: Fault): Promise<void>;
  clearFaults(): Promise<void>;
  /** Every access token is refused from now on; refresh tokens stay good. */
  expireAccessTokens(): Promise<void>;
  /** Every refresh token is refused from now on; access tokens last until they expire. */
  revokeRefreshTokens(): Promise<void>;
  /** Refuses all callers as too old until it is called with null. */
  requireUpgrade(minimumVersion: string | null): Promise<void>;
  /** With false the API cannot be reached at all; the other hosts stay up. */
  setApiReachable(reachable: boolean): Promise<void>;
  /** With false the browser refuses the app its secure store, in every page that is loaded from now on. */
  setSecureStoreWorks(works: boolean): Promise<void>;
  secureStoreWorks(): Promise<boolean>;
  /** The server's time goes on by so much at once: letters expire, locks open, grace periods end. */
  advanceClock(ms: number): Promise<void>;
  /** Breaks every event stream that is open. */
  cutStreams(): Promise<void>;
  /** Puts a new track at the head of the meditation list. */
  publishZenTrack(): Promise<void>;
  requests(): Promise<LoggedRequest[]>;
  clearRequests(): Promise<void>;
  outbox(): Promise<Mail[]>;
}

export function createControl(url: string): Control {
  async function call<Result>(name: keyof Control, argument: unknown = null): Promise<Result> {
    const response = await fetch(new URL(`/__control/${name}`, url), {
      method: 'POST',
      body: JSON.stringify(argument),
    });
    if (!response.ok) throw new Error(`control ${name}: ${response.status} ${await response.text()}`);
    return (await response.json()) as Result;
  }
  return {
    fault: (fault) => call('fault', fault),
    clearFaults: () => call('clearFaults'),
    expireAccessTokens: () => call('expireAccessTokens'),
    revokeRefreshTokens: () => call('revokeRefreshTokens'),
    requireUpgrade: (minimumVersion) => call('requireUpgrade', minimumVersion),
    setApiReachable: (reachable) => call('setApiReachable', reachable),
    setSecureStoreWorks: (works) => call('setSecureStoreWorks', works),
    secureStoreWorks: () => call('secureStoreWorks'),
    advanceClock: (ms) => call('advanceClock', ms),
    cutStreams: () => call('cutStreams'),
    publishZenTrack: () => call('publishZenTrack'),
    requests: () => call('requests'),
    clearRequests: () => call('clearRequests'),
    outbox: () => call('outbox'),
  };
}
