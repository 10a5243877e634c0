import { createPublicLkgStore, fetchPublicWithLkg, type PublicLkgStore } from '@/core/cache/lastKnownGood';
import { queryKeys } from '@/core/cache/queryKeys';
import { sanitizeRuntimeOverlay } from '@/core/config/runtimeOverlay';
import type { OwnerCapabilities } from '@/core/contract/records/configuration';
import type { ResponseData, ServerOperation } from '@/core/contract/serverOperations';
import { isApiError } from '@/core/operations';
import { parseResponse } from '@/core/operations/serverCall';
import type { Services } from '@/core/services';
import { gatewayStore } from '@/core/session/gatewayStore';
import type { AuthSession } from '@/core/session/types';
import { waitAtMost } from '@/core/waitAtMost';

export interface BootstrapResult {
  /** False only when the device's secure store failed. */
  ok: boolean;
  upgradeRequired: boolean;
  authenticated: boolean;
  durationMs: number;
  error: null | 'secure-storage';
}

const PUBLIC_STALE_MS = 60_000;
/** Maximum wait for the user's records. Responses that arrive later are still used. */
const TIME_LIMIT_MS = 4_000;
/** A screen may have loaded the same record a moment before. */
const FRESH_MS = 4_000;

/** Whether the server lets this user publish comments. */
export const canPublishComments = (capabilities: OwnerCapabilities | undefined): boolean =>
  capabilities?.comments?.mutationV2 === true && capabilities.comments.publicationWrite === true;

/**
 * Loads the records that the app needs for a signed-in user, at the start and after every sign-in. Screens that need
 * the same records meanwhile share the requests. Resolves after a few seconds even when the server is slow.
 */
export async function hydrateAuthenticatedRoot({
  session,
  invoke,
  queryClient,
  flags,
  telemetry,
}: Pick<Services, 'session' | 'invoke' | 'queryClient' | 'flags' | 'telemetry'>): Promise<void> {
  const { status, userId, generation } = session.getSnapshot();
  if (status !== 'authenticated' || !userId) return;
  const isCurrent = () => {
    const now = session.getSnapshot();
    return now.status === 'authenticated' && now.userId === userId && now.generation === generation;
  };

  /**
   * Returns the record when it is in the cache; undefined when the request failed or the user has signed out meanwhile.
   */
  async function load<Id extends ServerOperation>(operationId: Id): Promise<ResponseData<Id> | undefined> {
    try {
      const record = await queryClient.fetchQuery({
        queryKey: queryKeys.user(userId as string, operationId),
        queryFn: async () => parseResponse(operationId, await invoke(operationId)),
        staleTime: FRESH_MS,
        networkMode: 'always',
        retry: false,
      });
      return isCurrent() ? record : undefined;
    } catch (error) {
      const isSignedOut = operationId === 'getMe' && isApiError(error) && error.status === 401;
      if (isCurrent() && !isSignedOut) telemetry.captureException(error, { operationId });
      return undefined;
    }
  }

  async function loadCapabilities() {
    const capabilities = await load('getOwnerCapabilities');
    if (capabilities) {
      flags.getState().setServerCapabilities({ public_comment_write: canPublishComments(capabilities) });
    }
  }

  await waitAtMost(TIME_LIMIT_MS, Promise.all([load('getMe'), load('getCreditBalance'), loadCapabilities()]));
}

/**
 * Waits for the install ID, which every request contains. Nothing else is needed for public records and the first
 * screen.
 */
export const whenInstallIdIsKnown = (
  session: Pick<AuthSession, 'getSnapshot' | 'subscribe'>,
): Promise<void> =>
  new Promise((resolve) => {
    const check = () => {
      if (session.getSnapshot().installId === null) return;
      stop();
      resolve();
    };
    const stop = session.subscribe(check);
    check();
  });

/**
 * Starts the app: restores the session, loads the public records, and then those of the signed-in user. Never rejects.
 * Screens must not wait for it, because it takes as long as the server does.
 */
export async function bootstrapApp(
  services: Services,
  { publicLkg = createPublicLkgStore() }: { publicLkg?: PublicLkgStore } = {},
): Promise<BootstrapResult> {
  const { session, invoke, queryClient, telemetry } = services;
  const startedAt = performance.now();

  const prefetch = (
    operationId: ServerOperation,
    transform?: (body: unknown, etag: string | null) => unknown,
  ) =>
    queryClient.prefetchQuery({
      queryKey: queryKeys.public(operationId),
      queryFn: () =>
        fetchPublicWithLkg({
          operationId,
          store: publicLkg,
          fetch: (etag) =>
            invoke(operationId, transform && etag ? { params: { header: { 'If-None-Match': etag } } } : {}),
          transform,
        }),
      staleTime: PUBLIC_STALE_MS,
      // Without a network, use the stored records at once instead of waiting until it returns.
      networkMode: 'always',
      retry: false,
    });

  async function start() {
    const restored = session.bootstrap();
    await Promise.race([restored, whenInstallIdIsKnown(session)]);
    await Promise.all([
      restored,
      prefetch('getProductVersion'),
      prefetch('getPublicRuntimeConfig', sanitizeRuntimeOverlay),
    ]);
    const state = {
      upgradeRequired: gatewayStore.getState().upgradeRequired !== null,
      authenticated: session.getSnapshot().status === 'authenticated',
    };
    if (state.authenticated && !state.upgradeRequired) await hydrateAuthenticatedRoot(services);
    return state;
  }

  const finish = (outcome: string, result: Omit<BootstrapResult, 'durationMs'>): BootstrapResult => {
    const durationMs = Math.round(performance.now() - startedAt);
    telemetry.track('app_bootstrap', { durationMs, outcome });
    return { ...result, durationMs };
  };

  try {
    const state = await start();
    return finish(state.upgradeRequired ? 'upgrade' : 'ok', { ok: true, ...state, error: null });
  } catch (error) {
    telemetry.captureException(error);
    return finish('secure-storage', {
      ok: false,
      upgradeRequired: false,
      authenticated: false,
      error: 'secure-storage',
    });
  }
}
