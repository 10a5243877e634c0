import type { AuthMethods } from '@/core/contract/records/security';
import { services, useFlag } from '@/core/services';
import { toAppleAuthUiError } from '@/features/auth/apple';
import { toGoogleAuthUiError, useGoogleAuthAvailability } from '@/features/auth/google';
import { accountSecurityApi } from './accountSecurityApi';

export interface Provider {
  id: 'apple' | 'google';
  name: string;
  link: () => Promise<AuthMethods>;
  /** Has the server send an email with a link to set a password. */
  requestPasswordEmail: () => Promise<unknown>;
  failureText: (error: unknown) => string;
  /** The error message when `requestPasswordEmail` fails. Without it, `failureText` is used for that too. */
  emailFailureText?: string;
}

const APPLE: Provider = {
  id: 'apple',
  name: 'Apple',
  link: accountSecurityApi.linkAppleIdentity,
  requestPasswordEmail: accountSecurityApi.requestPasswordEnrollmentWithApple,
  failureText: (error) => toAppleAuthUiError(error).message,
  emailFailureText: '暂时无法发起密码设置',
};
const GOOGLE: Provider = {
  id: 'google',
  name: 'Google',
  link: accountSecurityApi.linkGoogleIdentity,
  requestPasswordEmail: accountSecurityApi.requestPasswordEnrollmentWithGoogle,
  failureText: (error) => toGoogleAuthUiError(error).message,
};

/** The providers that can confirm the user's identity on this device. */
export function useProviders(): Provider[] {
  const hasApple = useFlag('password_enrollment') && services().platform.auth.appleProofSupported;
  const hasGoogle = useGoogleAuthAvailability();
  return [...(hasApple ? [APPLE] : []), ...(hasGoogle ? [GOOGLE] : [])];
}

export const isLinked = ({ identities }: AuthMethods, { id }: Provider): boolean =>
  identities.some(({ provider }) => provider === id);
