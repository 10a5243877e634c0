import type { FlagKey } from '@/core/config/flagDefinitions';
import type { OperationId } from '@/core/contract/registry';
import type { Area } from './area';
import * as areas from './areas';
import type { Mail } from './outbox';

export interface Fault {
  /** An operation ID, or the start of an https URL on one of the other hosts. */
  on: OperationId | `https://${string}`;
  /** Number of requests that are affected. One by default. */
  times?: number;
  delayMs?: number;
  /** Responds with this error status, without running the operation. */
  status?: number;
  code?: string;
  message?: string;
  /** `retryAfterSeconds` is sent in the header, too. */
  details?: Record<string, unknown>;
  /** Responds with exactly this body, even if the contract does not allow it. */
  response?: unknown;
  /**
   * Drops the connection: before the operation runs; after it, so that only the response is lost; or in the middle of
   * the response.
   */
  drop?: 'request' | 'response' | 'rest';
}

/** Conditions that apply to every request. */
export interface NetworkConditions {
  /** Drops every n-th request. */
  dropsEvery?: number;
  /** Responds to every request, on every host, with the sign-in page of a WiFi network. */
  hasCaptivePortal?: boolean;
  /** The API is in maintenance: it responds with 503, and asks clients to retry after this time. */
  maintenanceSeconds?: number;
}

export interface LoggedRequest {
  /** An operation ID, an https URL on another host, or null for an unknown path. */
  target: string | null;
  method: string;
  path: string;
  /** 0 when the connection was dropped. */
  status: number;
  durationMs: number;
  requestId: string;
  hadToken: boolean;
}

/** Controls of the server itself. The areas add their own. */
export interface ServerControl {
  fault(fault: Fault): Promise<void>;
  /** Also ends the delays that are running. */
  clearFaults(): Promise<void>;
  /** Expires all current access tokens. Refresh tokens stay valid. */
  expireAccessTokens(): Promise<void>;
  /** Revokes all refresh tokens. Access tokens stay valid until they expire. */
  revokeRefreshTokens(): Promise<void>;
  /** Accepts each refresh token only once, even in a repeat of the same request. */
  setRefreshTokensWorkOnce(once: boolean): Promise<void>;
  /** Rejects all clients as too old, until it is called with null. */
  requireUpgrade(minimumVersion: string | null): Promise<void>;
  /** With false, the API drops all connections. The other hosts still respond. */
  setApiReachable(reachable: boolean): Promise<void>;
  /** Applies until the next call. `{}` restores normal conditions. */
  setNetwork(conditions: NetworkConditions): Promise<void>;
  /** With false, the app cannot open its secure store, in pages that are loaded from now on. */
  setSecureStoreWorks(works: boolean): Promise<void>;
  secureStoreWorks(): Promise<boolean>;
  /** Switches feature flags in pages that are loaded from now on. All other flags keep their released values. */
  setFlags(flags: Partial<Record<FlagKey, boolean>>): Promise<void>;
  /** Moves the server's clock forward: tokens in emails expire, locked accounts open, grace periods end. */
  advanceClock(ms: number): Promise<void>;
  /** Closes every open event stream. */
  cutStreams(): Promise<void>;
  requests(): Promise<LoggedRequest[]>;
  clearRequests(): Promise<void>;
  outbox(): Promise<Mail[]>;
}

type Intersection<Union> = (Union extends unknown ? (each: Union) => void : never) extends (
  all: infer All,
) => void
  ? All
  : never;
type ControlsOf<Each> = Each extends Area<infer Controls> ? Controls : never;
type ClientCall<ControlFunction> = ControlFunction extends (
  state: never,
  ...rest: infer Argument
) => infer Result
  ? (...argument: Argument) => Promise<Awaited<Result>>
  : never;
type AreaControls = Intersection<ControlsOf<(typeof areas)[keyof typeof areas]>>;

/**
 * Everything that can be changed in a running backend. A call is a POST to /__control/<name> with the argument as JSON.
 */
export type Control = ServerControl & { [Name in keyof AreaControls]: ClientCall<AreaControls[Name]> };

const SERVER_CONTROLS: (keyof ServerControl)[] = [
  'fault',
  'clearFaults',
  'expireAccessTokens',
  'revokeRefreshTokens',
  'setRefreshTokensWorkOnce',
  'requireUpgrade',
  'setApiReachable',
  'setNetwork',
  'setSecureStoreWorks',
  'secureStoreWorks',
  'setFlags',
  'advanceClock',
  'cutStreams',
  'requests',
  'clearRequests',
  'outbox',
];

export function createControl(url: string): Control {
  const call = async (name: string, argument: unknown = null): Promise<unknown> => {
    const response = await fetch(new URL(`/__control/${name}`, url), {
      method: 'POST',
      body: JSON.stringify(argument),
    });
    if (!response.ok) throw new Error(`control ${name}: ${response.status} ${await response.text()}`);
    return response.json();
  };
  const areaControls = (Object.values(areas) as Area[]).flatMap(({ controls = {} }) => Object.keys(controls));
  const calls = [...SERVER_CONTROLS, ...areaControls].map((name) => [
    name,
    (argument: unknown) => call(name, argument),
  ]);
  return Object.fromEntries(calls);
}
