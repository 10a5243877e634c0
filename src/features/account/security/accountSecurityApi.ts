import { callServer } from '@/core/callServer';
import { services } from '@/core/services';

// The ports show the provider's own dialog, and fail before anything is sent.
const apple = () => services().platform.auth.apple;
const google = () => services().platform.auth.google;

/** What only somebody may do to an account for whom a provider vouches at this moment. */
export const accountSecurityApi = {
  linkAppleIdentity: async () =>
    callServer('linkMyAppleAuthIdentity', { body: await apple().authorize('link') }),
  linkGoogleIdentity: async () =>
    callServer('linkMyGoogleAuthIdentity', { body: await google().authorize('link') }),
  unlinkGoogleIdentity: async () =>
    callServer('unlinkMyGoogleAuthIdentity', { body: await google().authorize('unlink') }),

  async requestPasswordEnrollmentWithApple() {
    const credential = await apple().authorize('link');
    return callServer('requestMyPasswordEnrollment', { body: { stepUp: { provider: 'apple', credential } } });
  },
  async requestPasswordEnrollmentWithGoogle() {
    const credential = await google().authorize('password-enrollment');
    return callServer('requestMyPasswordEnrollment', {
      body: { stepUp: { provider: 'google', credential } },
    });
  },

  async createDeletionRequestWithGoogle() {
    const proof = await google().authorize('account-deletion');
    return callServer('createGoogleAccountDeletionRequest', {
      body: { ...proof, acknowledgeSubscriptionNotice: true },
    });
  },
};
