import { Hono } from 'hono';
import { publishZenTrack } from './areas/zen';
import type { Control, LoggedRequest } from './control';
import type { Environment } from './environment';
import type { Misbehaviour } from './misbehaviour';
import type { State } from './state';

/** The receiving end of `createControl`. */
export function controlRoutes(
  state: State,
  misbehaviour: Misbehaviour,
  requests: LoggedRequest[],
): Hono<Environment> {
  // biome-ignore lint/suspicious/noExplicitAny: the argument comes from the wire, sent by the typed client.
  const verbs: Record<keyof Control, (argument: any) => unknown> = {
    fault: (fault) => misbehaviour.add(fault),
    clearFaults: () => misbehaviour.clear(),
    expireAccessTokens: () => state.sessions.expireAccessTokens(),
    revokeRefreshTokens: () => state.sessions.revokeRefreshTokens(),
    requireUpgrade: (minimumVersion) => {
      misbehaviour.minimumVersion = minimumVersion;
    },
    setApiReachable: (reachable) => {
      misbehaviour.apiReachable = reachable;
      if (!reachable) misbehaviour.cutStreams();
    },
    setSecureStoreWorks: (works) => {
      misbehaviour.secureStoreWorks = works;
    },
    secureStoreWorks: () => misbehaviour.secureStoreWorks,
    advanceClock: (ms) => state.advanceClock(ms),
    cutStreams: () => misbehaviour.cutStreams(),
    publishZenTrack: () => publishZenTrack(state.zenTracks),
    requests: () => requests,
    clearRequests: () => {
      requests.length = 0;
    },
    outbox: () => state.outbox.list(),
  };

  const routes = new Hono<Environment>();
  routes.all('/__control/:name', async (c) => {
    const verb = Object.hasOwn(verbs, c.req.param('name')) && verbs[c.req.param('name') as keyof Control];
    if (!verb) return c.json({ can: Object.keys(verbs) }, 404);
    const text = await c.req.text();
    return c.json((await verb(text ? JSON.parse(text) : undefined)) ?? null);
  });
  return routes;
}
