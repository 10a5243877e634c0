import { SAMPLE_ACCOUNT } from '../../../local-backend/areas/auth';
import { type Control, createControl, type Fault } from '../../../local-backend/control';
import type { Handlers, OperationRequest } from '../../../local-backend/operation';
import { type Backend, startBackend } from '../../../local-backend/server';
import { errorFromResponse, mayHaveSucceeded } from '../contract/callErrors';
import { gatewayStore } from '../session/gatewayStore';
import { createOperationClient, type OperationId, serverClock, unwrap } from '.';
import { MAX_SILENCE_MS } from './connection';
import { TIMEOUTS_MS } from './timeouts';

const handlers: Handlers = {};
let backend: Backend;
let control: Control;
beforeAll(async () => {
  backend = await startBackend({ handlers });
  control = createControl(backend.url);
});
afterAll(() => backend.stop());
beforeEach(async () => {
  gatewayStore.getState().reset();
  await control.clearFaults();
  await control.clearRequests();
});

/** A client that does not really wait before retries, but lists the waits. The test controls its session. */
async function createClient() {
  const waits: number[] = [];
  const failures: unknown[] = [];
  const session = {
    userId: null as string | null,
    token: null as string | null,
    refreshes: 0,
    canRefresh: true,
    duringWait() {},
    duringRefresh() {},
  };
  const client = createOperationClient({
    config: { apiOrigin: backend.url, profile: 'production' },
    identity: () => ({ appVersion: '1.2.3', installId: 'install_test' }),
    session: {
      getAccessToken: () => session.token,
      getUserId: () => session.userId,
      hasRefresh: () => true,
      async refreshOnce() {
        session.refreshes += 1;
        if (!session.canRefresh) return false;
        session.token = await signIn();
        session.duringRefresh();
        return true;
      },
    },
    telemetry: { onError: ({ kind, status }) => failures.push([kind, status]) },
    async sleep(ms) {
      waits.push(ms);
      session.duringWait();
    },
    random: () => 0,
  });
  const signIn = async () =>
    unwrap(await client.invoke<{ accessToken: string }>('login', { body: SAMPLE_ACCOUNT })).accessToken;
  session.token = await signIn();
  session.userId = 'lin';
  await control.clearRequests();
  return { ...client, session, waits, failures };
}

test('every response sets the clock that decides what has expired', async () => {
  const { invoke } = await createClient();
  const { now } = Date;
  const isRight = () => Math.abs(serverClock.now() - now()) < 4000;
  const clock = jest.spyOn(Date, 'now').mockImplementation(() => now() + 7 * 60_000);
  expect(isRight()).toBe(false);
  await invoke('getMe');
  expect(isRight()).toBe(true);
  clock.mockRestore();
  await invoke('getMe');
});

test('the sign-in page of a WiFi does not set the clock', async () => {
  const { invoke } = await createClient();
  await invoke('getMe');
  await control.advanceClock(60 * 60_000);
  await control.setNetwork({ hasCaptivePortal: true });
  await expect(invoke('getMe')).rejects.toMatchObject({ kind: 'non-json' });
  await control.setNetwork({});
  expect(serverClock.now()).toBeLessThan(Date.now() + 60_000);
  await control.advanceClock(-60 * 60_000);
});

test('a "Retry-After" date is compared with the date of the server, not of the device', async () => {
  const at = (minute: number) => new Date(Date.UTC(2020, 0, 1, 0, minute)).toUTCString();
  const answer = new Response('', { status: 503, headers: { date: at(0), 'retry-after': at(2) } });
  expect((await errorFromResponse(answer)).retryAfterMs).toBe(120_000);
});

const sent = async () => (await control.requests()).map(({ target, status }) => [target, status]);

describe('does not send', () => {
  const pendingDeletion = { requestId: 'del_1', scheduledPurgeAt: null, status: 'pending' } as const;
  const enterGraceMode = () => gatewayStore.getState().enterGraceMode(pendingDeletion);
  const requireUpgrade = () =>
    gatewayStore.getState().setUpgradeRequired({ minimumVersion: '9.0.0', currentVersion: null });
  type Client = Awaited<ReturnType<typeof createClient>>;

  test.each<[string, (client: Client) => Promise<unknown>, object, unknown[], (() => void)?]>([
    ['another origin', (c) => c.pipelineFetch('https://quillspire.example/health'), { kind: 'origin' }, []],
    [
      'an administrative path',
      (c) => c.pipelineFetch(`${backend.url}/api/admin/users`),
      { name: 'PathNotAllowedError' },
      [],
    ],
    [
      'an unknown method of a path',
      (c) => c.pipelineFetch(`${backend.url}/api/auth/me`, { method: 'put' }),
      { name: 'UnknownOperationError', pathname: '/api/v1/auth/me', method: 'PUT' },
      [['unknown-operation', null]],
    ],
    [
      'a private read by the anonymous client',
      (c) => c.invokePublicAnonymous('getMe'),
      { name: 'PublicAnonymousOperationError' },
      [['anonymous-operation-rejected', null]],
    ],
    [
      'an operation that the server does not have yet',
      (c) => c.invoke('getVideoProgressBatch'),
      { name: 'ContractOnlyOperationError' },
      [],
    ],
    [
      'a path parameter that leads to another operation',
      (c) => c.invoke('deleteComment', { params: { path: { commentId: '..' } } }),
      { name: 'PathNotAllowedError' },
      [],
    ],
    [
      'any ordinary operation while an upgrade is required',
      (c) => c.invoke('getMe'),
      { status: 426, local: true, details: { minimumVersion: '9.0.0' } },
      [['upgrade-fuse-blocked', 426]],
      requireUpgrade,
    ],
    [
      'a write while an account deletion is pending',
      (c) => c.invoke('createNote', { body: {} }),
      { status: 403, local: true, requestId: 'del_1', code: 'ACCOUNT_DELETION_PENDING' },
      [['grace-mode-blocked', 403]],
      enterGraceMode,
    ],
  ])('%s', async (_name, call, error, failures, arrange = () => {}) => {
    const client = await createClient();
    arrange();
    await expect(call(client)).rejects.toMatchObject(error);
    expect(client.failures).toEqual(failures);
    expect(await sent()).toEqual([]);
  });

  test('but sends the operations that end these states', async () => {
    const { invoke } = await createClient();
    enterGraceMode();
    await invoke('getMe');
    requireUpgrade();
    await invoke('getProductVersion');
    await invoke('logout');
    expect(await sent()).toHaveLength(3);
  });
});

describe('retries', () => {
  const key = { params: { header: { 'Idempotency-Key': 'one-note' } } };
  const unavailable = { status: 503, times: 2 };

  test.each<[string, OperationId, object, Omit<Fault, 'on'>, number[], number[]]>([
    ['a read that fails twice', 'getMe', {}, unavailable, [503, 503, 200], [250, 500]],
    ['a read at most twice', 'getMe', {}, { status: 503, times: 9 }, [503, 503, 503], [250, 500]],
    ['a read whose response was lost', 'getMe', {}, { drop: 'response' }, [0, 200], [250]],
    ['a read whose response breaks off', 'getMe', {}, { drop: 'rest' }, [200, 200], [250]],
    [
      'after as long as the server asks for',
      'getMe',
      {},
      { status: 429, details: { retryAfterSeconds: 7 } },
      [429, 200],
      [7000],
    ],
    [
      'nothing if the server asks for a minute',
      'getMe',
      {},
      { status: 429, details: { retryAfterSeconds: 60 } },
      [429],
      [],
    ],
    ['a write with a key once', 'createNote', key, unavailable, [503, 503], [250]],
    ['no write without a key', 'createNote', {}, unavailable, [503], []],
    ['no rejected request', 'getMe', {}, { status: 409 }, [409], []],
  ])('%s', async (_name, operationId, init, fault, statuses, expectedWaits) => {
    const { invoke, waits, failures } = await createClient();
    await control.fault({ on: operationId, ...fault });
    const outcome = await invoke(operationId, init).then(
      ({ response }) => response.status,
      (error) => error.status,
    );
    expect(outcome).toBe(statuses.at(-1));
    expect((await sent()).map(([, status]) => status)).toEqual(statuses);
    expect(waits).toEqual(expectedWaits);
    expect(failures).toEqual(outcome === 200 ? [] : [[expect.any(String), outcome]]);
  });

  test.each<[string, boolean[], boolean, number[]?]>([
    ['offline', [false, false, false, false], true],
    ['while the network returns', [false, true], false],
    ['while the network disappears', [true, false], false],
    ['after a response, although the phone says that it is offline', [false, false, false], false, [503]],
  ])(
    'a write that fails %s (online before and after: %j) was never sent: %s',
    async (_name, isOnline, neverSent, statuses = []) => {
      const client = createOperationClient({
        config: { apiOrigin: backend.url, profile: 'production' },
        identity: () => ({ appVersion: '1.2.3', installId: 'install_test' }),
        session: {
          getAccessToken: () => 'token',
          getUserId: () => 'lin',
          hasRefresh: () => false,
          refreshOnce: async () => false,
        },
        async fetch() {
          const status = statuses.shift();
          if (!status) throw new TypeError('Network request failed');
          return Response.json({}, { status });
        },
        isOnline: () => isOnline.shift() ?? true,
        sleep: async () => {},
      });
      await expect(client.invoke('createNote', key)).rejects.toMatchObject({ kind: 'network', neverSent });
    },
  );

  const maintenance = { status: 503, details: { retryAfterSeconds: 1 } };
  test.each<[string, Omit<Fault, 'on'>[], boolean]>([
    ['refused twice in maintenance', [maintenance, maintenance], false],
    ['refused in maintenance after a lost request', [{ drop: 'request' }, maintenance], true],
    ['refused without a time for the retry', [{ status: 503, times: 2 }], true],
  ])('a write that is %s', async (_, faults, mayBeDone) => {
    const { invoke } = await createClient();
    for (const fault of faults) await control.fault({ on: 'createNote', ...fault });
    const error = await invoke('createNote', key).catch((failure) => failure);
    expect([error.status, mayHaveSucceeded(error)]).toEqual([503, mayBeDone]);
  });

  test('a read that times out', async () => {
    const { invoke, waits } = await createClient();
    const timeout = jest.replaceProperty(TIMEOUTS_MS, 'json', 50);
    await control.fault({ on: 'getMe', delayMs: 300, times: 3 });
    await expect(invoke('getMe')).rejects.toMatchObject({ kind: 'timeout', status: null });
    timeout.restore();
    expect(waits).toEqual([250, 500]);
  });

  test('once, with a refreshed token', async () => {
    const { invoke, session } = await createClient();
    await control.expireAccessTokens();
    expect((await invoke('getMe')).response.status).toBe(200);
    expect(session.refreshes).toBe(1);

    await control.fault({ on: 'getMe', status: 401, times: 2 });
    await expect(invoke('getMe')).rejects.toMatchObject({ status: 401 });
    expect(session.refreshes).toBe(2);
  });

  test('with another refreshed token after a long wait', async () => {
    const { invoke, session } = await createClient();
    session.token = null;
    session.duringWait = () => {
      session.token = 'expired';
    };
    await control.fault({ on: 'getMe', status: 503 });
    expect((await invoke('getMe')).response.status).toBe(200);
    expect(session.refreshes).toBe(2);
  });

  test('without a refresh when the token was already refreshed', async () => {
    const { invoke, session } = await createClient();
    const renewed = session.token;
    session.token = 'expired';
    const answer = invoke('getMe');
    session.token = renewed;
    expect((await answer).response.status).toBe(200);
    expect(session.refreshes).toBe(0);
  });

  test.each([
    ['a wait', 'duringWait', 503],
    ['a refresh', 'duringRefresh', 401],
  ] as const)('nothing when the user has changed during %s', async (_name, moment, status) => {
    const { invoke, session, failures } = await createClient();
    session[moment] = () => {
      session.userId = 'another user';
    };
    await control.fault({ on: 'createNote', status });
    await expect(invoke('createNote', key)).rejects.toMatchObject({ status });
    expect((await sent()).filter(([target]) => target === 'createNote')).toHaveLength(1);
    expect(failures).toEqual([['UPSTREAM_ERROR', status]]);
  });
});

test('public content loads while the session cannot be refreshed, and nothing says that the user is signed out', async () => {
  const { invoke, session } = await createClient();
  session.token = 'expired';
  session.canRefresh = false;
  const page = (slug: string) => invoke('getWikiPage', { params: { path: { slug } } });
  expect((await page('pao-cha')).response.status).toBe(200);
  expect((await control.requests()).map(({ hadToken }) => hadToken)).toEqual([true, false]);
  await expect(page('chong-xin-kai-shi')).rejects.toMatchObject({ kind: 'network' });
  await expect(invoke('getMe')).rejects.toMatchObject({ kind: 'network' });
});

test('a pending deletion and a required upgrade are stored for the app, unless the user has changed', async () => {
  const { invoke, session } = await createClient();
  const refusal = { status: 403, code: 'ACCOUNT_DELETION_PENDING' };
  await control.fault({ on: 'createNote', ...refusal, delayMs: 50, details: { requestId: 'del_1' } });
  const late = invoke('createNote');
  session.userId = 'another user';
  await expect(late).rejects.toMatchObject({ local: false });
  expect(gatewayStore.getState().deletionPending).toBeNull();

  const details = { requestId: 'del_2', status: 'processing' };
  await control.fault({ on: 'createNote', ...refusal, details });
  await expect(invoke('createNote')).rejects.toMatchObject({ local: false });
  await control.requireUpgrade('2.0.0');
  await expect(invoke('getMe')).rejects.toMatchObject({ local: false });
  await control.requireUpgrade(null);
  expect(gatewayStore.getState()).toMatchObject({
    deletionPending: { requestId: 'del_2', scheduledPurgeAt: null, status: 'processing' },
    upgradeRequired: { minimumVersion: '2.0.0', currentVersion: '1.2.3' },
  });
});

test('a request has its parameters, the client headers and the token', async () => {
  const { invoke, invokePublicAnonymous, session } = await createClient();
  const calls: Record<string, unknown>[] = [];
  const note = ({ headers, query, body, param }: OperationRequest) => {
    calls.push({ ...Object.fromEntries(headers), query: String(query), body, id: param('id') });
    return new Response(null, { status: 204 });
  };
  handlers.updateNote = note;
  const result = await invoke('updateNote', {
    params: {
      path: { id: '经/a b' },
      query: { at: 3, none: undefined },
      header: { 'X-Client-Platform': 'web' },
    },
    body: { title: '晨' },
  });
  expect(unwrap(result)).toBeUndefined();
  expect(calls).toEqual([
    expect.objectContaining({
      id: '经/a b',
      query: 'at=3',
      body: { title: '晨' },
      'content-type': 'application/json',
      'x-client-platform': 'native',
      'x-client-version': '1.2.3',
      'x-client-id': 'install_test',
      authorization: `Bearer ${session.token}`,
      'cache-control': 'no-store',
    }),
  ]);

  await invokePublicAnonymous('getProductVersion', { params: { header: { Authorization: 'Bearer mine' } } });
  expect((await control.requests()).at(-1)).toMatchObject({ status: 200, hadToken: false });
});

test('a slow response arrives; one that stops, or whose caller aborts, fails', async () => {
  jest.useFakeTimers({ doNotFake: ['nextTick', 'queueMicrotask', 'setImmediate'] });
  const slow = new ReadableStream({
    async start(controller) {
      for (const byte of new TextEncoder().encode('"慢"')) {
        await new Promise((resolve) => setTimeout(resolve, MAX_SILENCE_MS - 1));
        controller.enqueue(Uint8Array.of(byte));
      }
      controller.close();
    },
  });
  const connections: (AbortSignal | null | undefined)[] = [];
  const { invoke } = createOperationClient({
    config: { apiOrigin: backend.url, profile: 'production' },
    identity: () => ({ appVersion: '1.2.3', installId: 'install_test' }),
    session: {
      getAccessToken: () => null,
      getUserId: () => null,
      hasRefresh: () => false,
      refreshOnce: async () => false,
    },
    async fetch(_url, init) {
      connections.push(init?.signal);
      return new Response(connections.length === 1 ? slow : new ReadableStream());
    },
  });
  const caller = new AbortController();
  const arrival = invoke('getMe');
  const outcomes = Promise.allSettled([
    invoke('createNote'),
    invoke('createNote', { signal: caller.signal }),
  ]);
  await jest.advanceTimersByTimeAsync(1000);
  caller.abort();
  await jest.advanceTimersByTimeAsync(5 * MAX_SILENCE_MS);
  jest.useRealTimers();
  expect(await arrival).toMatchObject({ data: '慢' });
  expect((await outcomes).map((outcome) => 'reason' in outcome && outcome.reason.kind)).toEqual([
    'timeout',
    'aborted',
  ]);
  expect(connections.map((signal) => signal?.aborted)).toEqual([false, true, true]);
});

test('only JSON is accepted as data', async () => {
  const { invoke, pipelineFetch } = await createClient();
  handlers.getNote = () => new Response('<h1>Sign in to this network</h1>');
  const note = { params: { path: { id: '1' } } };
  await expect(invoke('getNote', note)).rejects.toMatchObject({ kind: 'non-json', status: 200 });
  expect(await invoke('getNote', { ...note, parseAs: 'text' })).toMatchObject({ data: expect.any(String) });
  const bodies = ['{"id":', '{"id":1}'];
  handlers.getNote = () => new Response(bodies.shift());
  expect(await invoke('getNote', note)).toMatchObject({ data: { id: 1 } });

  const etag = (await invoke('getPublicRuntimeConfig')).response.headers.get('etag') ?? '';
  const unchanged = await invoke('getPublicRuntimeConfig', { params: { header: { 'If-None-Match': etag } } });
  expect(unchanged.response.status).toBe(304);
  expect(() => unwrap(unchanged)).toThrow('operation returned no data (status 304)');

  const request = new Request(`${backend.url}/api/auth/me`, { signal: AbortSignal.abort() });
  await expect(pipelineFetch(request)).rejects.toMatchObject({ kind: 'aborted' });
});
