import type { QueryClient } from '@tanstack/react-query';
import { useStore } from 'zustand';
import { followDeletion } from '@/core/cache/followDeletion';
import { createAppQueryClient, wipePrivateQueries } from '@/core/cache/queryClient';
import { getBuildConfig, getReleaseContext } from '@/core/config/buildConfig';
import {
  createFlagStore,
  type FlagKey,
  type FlagStore,
  useFlagFrom,
  useProtocolFlagFrom,
} from '@/core/config/flags';
import type { PublicBuildConfig } from '@/core/config/types';
import { type ArchiveScriptPort, createArchiveScriptPort } from '@/core/content/archiveScript';
import {
  createEbookPublisherDocumentPort,
  type EbookPublisherDocumentPort,
} from '@/core/content/ebookPublisherDocument';
import { createPublicStaticPort, type PublicStaticPort } from '@/core/content/publicStatic';
import { clearPremiumCaptionSandbox } from '@/core/files/captionSandbox';
import { clearDownloads, createDownloadStorage } from '@/core/files/downloadStorage';
import { type BinaryDownloadPort, createBinaryDownloadPort } from '@/core/files/downloads';
import {
  createPresignedUploadPort,
  createReviewedObjectStorePutPort,
  type PresignedUploadPort,
  type ReviewedObjectStorePutPort,
} from '@/core/files/presignedUpload';
import { createSharePort, type SharePort } from '@/core/files/share';
import { createPlatformAudioBackend } from '@/core/media/audioBackend';
import { createAudioEngine } from '@/core/media/audioEngine';
import { setAndroidBackgroundAudioReadySource } from '@/core/media/audioPolicy';
import { clearPickedFiles } from '@/core/media/messagingFiles';
import { createMessagingMediaPort, type MessagingMediaPort } from '@/core/media/messagingMedia';
import { createMusicCache } from '@/core/media/musicCache';
import type { AudioEngine, AudioEngineSnapshot } from '@/core/media/types';
import { useAudioEngineSnapshot } from '@/core/media/useAudioEngineSnapshot';
import {
  type ClientIdentity,
  createOperationClient,
  getOperation,
  isApiError,
  type OperationClient,
  type OperationId,
  type RequestSession,
  type RequestTelemetryHooks,
  serverClock,
} from '@/core/operations';
import { createTokenRenewal } from '@/core/operations/renewTokens';
import { createServerCall } from '@/core/operations/serverCall';
import { platform } from '@/core/platform';
import type { PlatformAdapters } from '@/core/platform/types';
import { hasAccountEnded } from '@/core/session/accountEnd';
import { createAuthSession } from '@/core/session/authSession';
import { gatewayStore } from '@/core/session/gatewayStore';
import { isOutOfReach, type Principal, principalIn, principalOf } from '@/core/session/principal';
import { createDeviceSecureTokenStore, createMemoryTokenStore } from '@/core/session/tokenStore';
import type { AuthSession, SecureTokenStore } from '@/core/session/types';
import { DEVICE_KEYS, DRAFT_KEYS } from '@/core/storage/keys';
import { reduceRecords, removeRecords } from '@/core/storage/removeRecords';
import { type ChatStreamTransport, createChatStreamTransport } from '@/core/streams/chatTransport';
import { createResumableSseTransport, type ResumableSseTransport } from '@/core/streams/resumableSse';
import { createGuardedStreamRequest } from '@/core/streams/streamRequest';
import { createTelemetry, type Telemetry } from '@/core/telemetry/telemetry';
import { withoutOwner } from '@/core/unsent';

/** Everything through which the app reaches the server, the device and the shared stores. */
export interface Services extends OperationClient {
  config: PublicBuildConfig;
  platform: PlatformAdapters;
  telemetry: Telemetry;
  secureStore: SecureTokenStore;
  session: AuthSession;
  publicStatic: PublicStaticPort;
  presignedUpload: PresignedUploadPort;
  reviewedObjectStorePut: ReviewedObjectStorePutPort;
  archiveScript: ArchiveScriptPort;
  ebookPublisherDocument: EbookPublisherDocumentPort;
  downloads: BinaryDownloadPort;
  share: SharePort;
  queryClient: QueryClient;
  flags: FlagStore;
  chatStream: ChatStreamTransport;
  sse: ResumableSseTransport;
  audio: AudioEngine;
  messagingMedia: MessagingMediaPort;
}

export type ServicesOverrides = Partial<
  Pick<
    Services,
    | 'config'
    | 'platform'
    | 'secureStore'
    | 'queryClient'
    | 'audio'
    | 'reviewedObjectStorePut'
    | 'archiveScript'
    | 'ebookPublisherDocument'
    | 'downloads'
    | 'share'
    | 'messagingMedia'
  > & {
    /** Takes the place of the network for all but the event streams. */
    fetch: typeof fetch;
  }
>;

/** Builds the members and wires them to each other. Touches neither the storage nor the network. */
export function createServices(overrides: ServicesOverrides = {}): Services {
  const config = overrides.config ?? getBuildConfig();
  const device = overrides.platform ?? platform();
  setAndroidBackgroundAudioReadySource(() => device.media.backgroundPlaybackReady);
  const telemetry = createTelemetry(() => getReleaseContext(config));
  const secureStore =
    overrides.secureStore ??
    (config.profile === 'fixture' ? createMemoryTokenStore() : createDeviceSecureTokenStore());
  const queryClient = overrides.queryClient ?? createAppQueryClient();
  const flags = createFlagStore(config.profile);

  // The client needs the session and the session the client, so the client asks for it call by call.
  const identity = (): ClientIdentity => ({
    appVersion: config.appVersion,
    installId: session.getInstallId(),
  });
  const requestSession: RequestSession = {
    // Whoever is on their way out still needs it to say so. What everybody may read is read for nobody by then.
    getAccessToken: (auth) =>
      auth === 'required' || principalOf(session) !== null ? session.getAccessToken() : null,
    hasRefresh: () => session.hasRefresh(),
    refreshOnce: () => session.refreshOnce(),
    restsForMs: () => session.restsForMs(),
    getUserId: () => session.getSnapshot().userId,
  };
  const requestTelemetry: RequestTelemetryHooks = {
    onResponse: telemetry.networkLog,
    onError: ({ operationId, status, kind }) =>
      telemetry.track('api_request', { operationId, status, errorCode: kind }),
  };
  const operations = createOperationClient({
    config,
    identity,
    session: requestSession,
    telemetry: requestTelemetry,
    fetch: overrides.fetch,
  });
  const { invoke, pipelineFetch } = operations;

  const session: AuthSession = createAuthSession({
    store: secureStore,
    transport: {
      refresh: createTokenRenewal(invoke),
      whoAmI: async () => (await createServerCall(invoke)('getMe')).id,
      async logout() {
        try {
          await invoke('logout');
        } catch (error) {
          if (!isApiError(error)) throw error;
        }
      },
    },
    hasEnded: (userId) => hasAccountEnded(userId, serverClock.now()),
    leaving: {
      after(userId, { lapsed, isGone, isReplaced }) {
        gatewayStore.getState().exitGraceMode();
        flags.getState().resetRuntime();
        // A phone without Google's services has nothing to forget.
        if (!lapsed) device.auth.google.clearState().catch(() => {});
        // The next person's would wait in line for one that never ends.
        if (!lapsed) queryClient.getMutationCache().clear();
        return Promise.all([
          wipePrivateQueries(queryClient),
          clearPremiumCaptionSandbox(userId),
          // Also what nobody has looked at since the app started.
          ...(lapsed ? [] : [clearDownloads(), clearPickedFiles()]),
          isReplaced && reduceRecords(DRAFT_KEYS, withoutOwner),
          !lapsed && !isReplaced && removeRecords(DRAFT_KEYS),
          isGone && removeRecords([`${DEVICE_KEYS.readingProgress}:${userId}`]),
        ]);
      },
    },
    onError: telemetry.captureException,
  });

  followDeletion(queryClient, (userId) => principalOf(session) === userId);

  const request = createGuardedStreamRequest({
    config,
    identity,
    session: requestSession,
    telemetry: requestTelemetry,
    streamingFetch: fetch,
  });

  const audio =
    overrides.audio ??
    device.media.applyBackgroundPolicy(
      createAudioEngine({
        backend: createPlatformAudioBackend(),
        backgroundGate: () => device.media.backgroundPlaybackReady,
        cache: createMusicCache(),
      }),
    );

  return {
    config,
    platform: device,
    telemetry,
    secureStore,
    session,
    ...operations,
    publicStatic: createPublicStaticPort(overrides.fetch),
    presignedUpload: createPresignedUploadPort(overrides.fetch),
    reviewedObjectStorePut:
      overrides.reviewedObjectStorePut ?? createReviewedObjectStorePutPort(overrides.fetch),
    archiveScript: overrides.archiveScript ?? createArchiveScriptPort(invoke),
    ebookPublisherDocument: overrides.ebookPublisherDocument ?? createEbookPublisherDocumentPort(invoke),
    downloads:
      overrides.downloads ??
      createBinaryDownloadPort({
        apiOrigin: config.apiOrigin,
        pipelineFetch,
        storage: createDownloadStorage(),
      }),
    share: overrides.share ?? createSharePort(device.share.fileShare),
    queryClient,
    flags,
    chatStream: createChatStreamTransport({ request }),
    sse: createResumableSseTransport({ request }),
    audio,
    messagingMedia: overrides.messagingMedia ?? createMessagingMediaPort(),
  };
}

let instance: Services | undefined;

/** The one record of the process. */
export function services(): Services {
  instance ??= createServices();
  return instance;
}

/** For tests: what `services()` gives from now on. */
export function takeServices(next: Services): void {
  instance = next;
}

/** The id of the person signed in; null for nobody; undefined for somebody whom the server has not named yet. */
export const usePrincipal = (): Principal => useStore(services().session.store, principalIn);

/** The same outside of React, and after every wait: somebody else may be signed in by then. */
export const personNow = (): Principal => principalOf(services().session);

/** Whether the session cannot be renewed at this moment. Says something only while `usePrincipal` is undefined. */
export const useIsOutOfReach = (): boolean => useStore(services().session.store, isOutOfReach);

export const useFlag = (key: FlagKey): boolean => useFlagFrom(services().flags, key);
export const useProtocolFlag = (key: FlagKey): boolean => useProtocolFlagFrom(services().flags, key);

export const useAudioSnapshot = <Selected>(selector: (snapshot: AudioEngineSnapshot) => Selected): Selected =>
  useAudioEngineSnapshot(services().audio, selector);

/** The operation's path with its placeholders unfilled. */
export const operationPath = (operationId: OperationId): string => getOperation(operationId).path;
