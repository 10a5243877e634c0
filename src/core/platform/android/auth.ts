import { nativeGoogleAuthenticationPort } from '../nativeSignIn';
import { androidAppleAuthenticationPort } from '../signInPorts';
import type { PlatformAdapters } from '../types';

export const androidAuthAdapter: PlatformAdapters['auth'] = {
  apple: androidAppleAuthenticationPort,
  appleButtonSupported: false,
  appleProofSupported: false,
  appleIdentityReadOnly: true,
  google: nativeGoogleAuthenticationPort,
  googleSignInSupported: true,
  emailAuthSupported: true,
};
