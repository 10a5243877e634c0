import { callServer, idempotencyHeader } from '@/core/callServer';
import type { GoogleCredential } from '@/core/platform/types';
import { services } from '@/core/services';
import type { AuthTokens } from '@/core/session/types';

export interface RegistrationRequest {
  email: string;
  password: string;
  uniqueId: string;
  referralCode?: string;
}

export interface RegisterResult {
  /** The mail provider took the letter; that does not mean it arrived. */
  verificationEmailSent: boolean;
}

export interface UniqueIdAvailability {
  available: boolean;
  /** The id as the server would keep it. */
  normalizedUniqueId?: string;
  /** Why the id cannot be used, in words for the user. */
  reason?: string;
}

export interface VerifyEmailResult {
  verified: boolean;
  freeMonthlyGrantGranted?: boolean;
  signupBonusGranted?: boolean;
}

/** Whether verifying the address brought credits. Of the two fields, the first that is there decides. */
export const grantWasMade = (result: VerifyEmailResult): boolean =>
  (result.freeMonthlyGrantGranted ?? result.signupBonusGranted) === true;

/** What the sign-in screens ask of the server. No call needs, or sends, an access token. */
export const authApi = {
  login: (body: { email: string; password: string }) => callServer<AuthTokens>('login', { body }),

  googleSignIn: (body: GoogleCredential) =>
    callServer<AuthTokens>('signInWithGoogle', {
      params: { header: { 'X-Client-Platform': 'native', ...idempotencyHeader() } },
      body,
    }),

  register: (body: RegistrationRequest) => callServer<RegisterResult>('register', { body }),

  checkUniqueId: (value: string) =>
    callServer<UniqueIdAvailability>('getRegisterUniqueIdAvailability', { params: { query: { value } } }),

  verifyEmail: (token: string) => callServer<VerifyEmailResult>('verifyEmail', { body: { token } }),

  async resendVerification(email: string): Promise<void> {
    await services().invoke('resendVerification', { body: { email } });
  },

  async forgotPassword(email: string): Promise<void> {
    await services().invoke('forgotPassword', { body: { email } });
  },

  async resetPassword(token: string, newPassword: string): Promise<void> {
    await services().invoke('resetPassword', { body: { token, newPassword } });
  },
};
