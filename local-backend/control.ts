import type { FlagKey } from '@/core/config/flagDefinitions';
import type { OperationId } from '@/core/contract/registry';
import type { Area } from './area';
import * as areas from './areas';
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
  /** Answers with this, whatever the contract says. */
  answer?: unknown;
  /** Breaks the connection: before anything happened, or after the work was done so that only the answer is lost. */
  drop?: 'request' | 'answer';
}

/** What becomes of every request on its way. */
export interface Line {
  /** Loses one request in so many. */
  losesEvery?: number;
  /** Sends the sign-in page of a WiFi in place of every answer, whichever host was asked. */
  hasPortal?: boolean;
  /** The API rests, and says that it will be back after so long. */
  restsForSeconds?: number;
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

/** What the server does on request, whatever its areas are. */
export interface ServerControl {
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
  /** Holds until the next call; with `{}` all is well again. */
  setLine(line: Line): Promise<void>;
  /** With false the browser refuses the app its secure store, in every page that is loaded from now on. */
  setSecureStoreWorks(works: boolean): Promise<void>;
  secureStoreWorks(): Promise<boolean>;
  /**
   * Switches features of the app on or off, in every page that is loaded from now on; those left out stay as
   * released.
   */
  setFlags(flags: Partial<Record<FlagKey, boolean>>): Promise<void>;
  /** The server's time goes on by so much at once: letters expire, locks open, grace periods end. */
  advanceClock(ms: number): Promise<void>;
  /** Breaks every event stream that is open. */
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
type Sent<Verb> = Verb extends (state: never, ...rest: infer Argument) => infer Result
  ? (...argument: Argument) => Promise<Awaited<Result>>
  : never;
type AreaControls = Intersection<ControlsOf<(typeof areas)[keyof typeof areas]>>;

/** All that the local backend does on request, over HTTP as POST /__control/<name> with the argument as JSON. */
export type Control = ServerControl & { [Name in keyof AreaControls]: Sent<AreaControls[Name]> };

const SERVER_CONTROLS: (keyof ServerControl)[] = [
  'fault',
  'clearFaults',
  'expireAccessTokens',
  'revokeRefreshTokens',
  'requireUpgrade',
  'setApiReachable',
  'setLine',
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
  const ofAreas = (Object.values(areas) as Area[]).flatMap(({ controls = {} }) => Object.keys(controls));
  const verbs = [...SERVER_CONTROLS, ...ofAreas].map((name) => [
    name,
    (argument: unknown) => call(name, argument),
  ]);
  return Object.fromEntries(verbs);
}
