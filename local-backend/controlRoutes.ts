/*
 * Offers the controls of the server and of all areas as routes under /__control/. Server controls
 * act on the state, the test conditions and the request log that the caller passes in, so they
 * must be the same objects the server uses. A call looks up its control by name, decodes and
 * parses the body, and returns the result as JSON.
 */
import { Hono } from 'hono';
import type { Area } from './area';
import * as areas from './areas';
import type { LoggedRequest, ServerControl } from './control';
import type { Environment } from './environment';
import type { State } from './state';
import type { TestConditions } from './testConditions';

/** The server's side of `createControl`. */
export function controlRoutes(
  state: State,
  testConditions: TestConditions,
  requests: LoggedRequest[],
  decode: (text: string) => string,
): Hono<Environment> {
  // biome-ignore lint/suspicious/noExplicitAny: the argument arrives as JSON from the typed `createControl`.
  const serverControls: Record<keyof ServerControl, (argument: any) => unknown> = {
    fault: (fault) => testConditions.add(fault),
    clearFaults: () => testConditions.clear(),
    expireAccessTokens: () => state.sessions.expireAccessTokens(),
    revokeRefreshTokens: () => state.sessions.revokeRefreshTokens(),
    setRefreshTokensWorkOnce: (once) => {
      state.sessions.refreshTokensWorkOnce = once;
    },
    requireUpgrade: (minimumVersion) => {
      testConditions.minimumVersion = minimumVersion;
    },
    setApiReachable: (reachable) => {
      testConditions.apiReachable = reachable;
      // The flag alone would leave streams that are already open running.
      if (!reachable) testConditions.cutStreams();
    },
    setNetwork: (conditions) => {
      testConditions.network = conditions;
    },
    setSecureStoreWorks: (works) => {
      testConditions.secureStoreWorks = works;
    },
    secureStoreWorks: () => testConditions.secureStoreWorks,
    setFlags: (flags) => {
      state.flags = flags;
    },
    advanceClock: (ms) => state.advanceClock(ms),
    cutStreams: () => testConditions.cutStreams(),
    requests: () => requests,
    clearRequests: () => {
      // Emptied in place, because the caller holds the same array.
      requests.length = 0;
    },
    outbox: () => state.outbox.list(),
  };
  const allControls = new Map(Object.entries(serverControls));
  for (const { controls = {} } of Object.values(areas) as Area[]) {
    // Binds the state as first argument. The names share one map, so an area control named like an
    // earlier one would replace it.
    for (const [name, control] of Object.entries(controls))
      allControls.set(name, (argument) => control(state, argument));
  }

  const routes = new Hono<Environment>();
  routes.all('/__control/:name', async (c) => {
    const control = allControls.get(c.req.param('name'));
    if (!control) return c.json({ can: [...allControls.keys()] }, 404);
    const text = decode(await c.req.text());
    // An empty body becomes undefined. Controls without a result answer null, since the client
    // parses every successful response as JSON.
    return c.json((await control(text ? JSON.parse(text) : undefined)) ?? null);
  });
  return routes;
}
