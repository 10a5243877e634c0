import AsyncStorage from '@react-native-async-storage/async-storage';
import { getBuildConfig } from '@/core/config/buildConfig';
import { createServerCall } from '@/core/operations/serverCall';
import {
  createServices,
  replaceServicesForTest,
  type Services,
  type ServicesOverrides,
  services,
} from '@/core/services';
import { gatewayStore } from '@/core/session/gatewayStore';
import { createMemoryTokenStore } from '@/core/session/tokenStore';
import { SAMPLE_USERS, type SampleUser } from '../../local-backend/accounts';
import { type Control, createControl } from '../../local-backend/control';
import { LOCAL_PREFIXES } from '../../local-backend/hosts';
import { type Backend, type BackendOptions, startBackend } from '../../local-backend/server';

/** The local backend, with the functions that make it fail on request. */
export type TestServer = Backend & Control;

export interface Phone {
  /** The services that `services()` returns from now on. */
  app: Services;
  server: TestServer;
  /** The phone's network. The local backend responds for the other hosts too. */
  fetch: typeof fetch;
  signIn(user: SampleUser | { email: string; password: string }): Promise<void>;
}

const servers: Backend[] = [];
const apps: Services[] = [];

afterAll(async () => {
  // The query cache would keep the process running for minutes.
  for (const { queryClient } of apps) queryClient.clear();
  await Promise.all(servers.map((server) => server.stop()));
});

export async function startServer(options?: BackendOptions): Promise<TestServer> {
  const backend = await startBackend({ writingPaceMs: 1, ...options });
  servers.push(backend);
  return { ...backend, ...createControl(backend.url) };
}

/** The app in a new process, before it has done anything. Without a server, all requests fail. */
export function openApp(overrides: ServicesOverrides & { server?: TestServer } = {}): Services {
  const { server, ...others } = overrides;
  const app = createServices({
    config: { ...getBuildConfig(), apiOrigin: server?.url ?? 'http://127.0.0.1:9' },
    secureStore: createMemoryTokenStore(),
    fetch: server && fetchFrom(server),
    ...others,
  });
  apps.push(app);
  replaceServicesForTest(app);
  return app;
}

/** Signs a user in without a server, or out. */
export async function signInAs(userId: string | null): Promise<void> {
  const { session } = services();
  if (userId === null) await session.clearLocal();
  else
    await session.applyTokens({ accessToken: 'a', refreshToken: 'r', expiresIn: 900, user: { id: userId } });
}

/** Returns a new phone that is connected to the local backend. If `user` is given, that user is signed in. */
export async function startPhone(options: { server?: TestServer; user?: SampleUser } = {}): Promise<Phone> {
  const server = options.server ?? (await startServer());
  await AsyncStorage.clear();
  gatewayStore.getState().reset();
  const app = openApp({ server });
  await app.session.bootstrap();
  const signIn: Phone['signIn'] = async (user) => {
    const body = typeof user === 'string' ? SAMPLE_USERS[user] : user;
    await app.session.applyTokens(await createServerCall(app.invoke)('login', { body }));
  };
  if (options.user) await signIn(options.user);
  return { app, server, fetch: fetchFrom(server), signIn };
}

function fetchFrom({ url }: TestServer): typeof fetch {
  return async (input, init) => {
    const { host, pathname, search } = new URL(input instanceof Request ? input.url : String(input));
    const prefix = LOCAL_PREFIXES[host];
    if (prefix === undefined) return fetch(input, init);
    const response = await fetch(url + prefix + pathname + search, init);
    // The original response has the backend's own URL, which the app would take for a redirect.
    return new Response(response.body, response);
  };
}
