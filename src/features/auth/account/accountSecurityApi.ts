import { callServer, idempotencyHeader } from '@/core/callServer';
import type { AppleCredential, GoogleCredential } from '@/core/platform/types';
import { services } from '@/core/services';
import type { AccountDeletionRequest, AuthMethods, WebSession } from './records';

// The ports show the provider's own dialog, and fail before anything is sent.
const apple = () => services().platform.auth.apple;
const google = () => services().platform.auth.google;

async function requestPasswordEnrollment(
  stepUp:
    | { provider: 'apple'; credential: AppleCredential }
    | { provider: 'google'; credential: GoogleCredential },
): Promise<void> {
  await services().invoke('requestMyPasswordEnrollment', {
    params: { header: idempotencyHeader() },
    body: { stepUp },
  });
}

/** The ways into the account, and who is signed in to it elsewhere. */
export const accountSecurityApi = {
  listAuthMethods: () => callServer<AuthMethods>('listMyAuthMethods'),

  listWebSessions: () => callServer<{ sessions: WebSession[] }>('listMyWebSessions'),
  async revokeWebSession(sessionRef: string): Promise<void> {
    await services().invoke('revokeMyWebSession', {
      params: { path: { sessionRef }, header: idempotencyHeader() },
    });
  },

  async linkAppleIdentity(): Promise<void> {
    const body = await apple().authorize('link');
    await services().invoke('linkMyAppleAuthIdentity', { params: { header: idempotencyHeader() }, body });
  },
  async linkGoogleIdentity(): Promise<AuthMethods> {
    const body = await google().authorize('link');
    return callServer('linkMyGoogleAuthIdentity', { params: { header: idempotencyHeader() }, body });
  },
  async unlinkGoogleIdentity(): Promise<void> {
    const body = await google().authorize('unlink');
    await services().invoke('unlinkMyGoogleAuthIdentity', { params: { header: idempotencyHeader() }, body });
  },

  /** The server sends a letter with which the user can set a password. */
  async requestPasswordEnrollmentWithApple(): Promise<void> {
    await requestPasswordEnrollment({ provider: 'apple', credential: await apple().authorize('link') });
  },
  async requestPasswordEnrollmentWithGoogle(): Promise<void> {
    const credential = await google().authorize('password-enrollment');
    await requestPasswordEnrollment({ provider: 'google', credential });
  },

  async createDeletionRequestWithGoogle(): Promise<AccountDeletionRequest> {
    const proof = await google().authorize('account-deletion');
    return callServer('createGoogleAccountDeletionRequest', {
      params: { header: idempotencyHeader() },
      body: { ...proof, acknowledgeSubscriptionNotice: true },
    });
  },
};
