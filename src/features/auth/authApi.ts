import { callServer } from '@/core/callServer';
import type { ProviderProof, RegistrationRequest, VerifyEmailResult } from '@/core/contract/records/auth';

/** Whether verifying the address brought credits. Of the two fields, the first that is there decides. */
export const grantWasMade = (result: VerifyEmailResult): boolean =>
  (result.freeMonthlyGrantGranted ?? result.signupBonusGranted) === true;

/** What the sign-in screens ask of the server. No call needs, or sends, an access token. */
export const authApi = {
  login: (body: { email: string; password: string }) => callServer('login', { body }),
  googleSignIn: (body: ProviderProof) => callServer('signInWithGoogle', { body }),
  /** A `key` makes a call a repeat of an earlier one, whose answer may have been lost. */
  register: (body: RegistrationRequest, key?: string) => callServer('register', { body, key }),
  checkUniqueId: (value: string) => callServer('getRegisterUniqueIdAvailability', { params: { value } }),
  verifyEmail: (token: string) => callServer('verifyEmail', { body: { token } }),
  resendVerification: (email: string) => callServer('resendVerification', { body: { email } }),
  forgotPassword: (email: string) => callServer('forgotPassword', { body: { email } }),
  resetPassword: (token: string, newPassword: string, key?: string) =>
    callServer('resetPassword', { body: { token, newPassword }, key }),
};
