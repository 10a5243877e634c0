import {
  AppleAuthenticationFailure,
  GoogleAuthenticationFailure,
  toGoogleCredential,
  unavailableAppleAuthenticationPort,
  unavailableGoogleAuthenticationPort,
} from './signInPorts';
import type { AppleAuthenticationPort, GoogleAuthenticationPort } from './types';
import { isLocalBuild } from './web/isLocalBuild';

// The browser simulates the sign-in with Apple and Google: a small sheet offers test identities that the local backend
// accepts.

const sheet = () => import('./web/testIdentitySheet');

export const nativeAppleAuthenticationPort: AppleAuthenticationPort = {
  isAvailable: async () => isLocalBuild(),
  async authorize(purpose) {
    if (!isLocalBuild()) return unavailableAppleAuthenticationPort.authorize(purpose);
    const choice = await (await sheet()).chooseTestIdentity('Apple');
    if ('failure' in choice) {
      throw new AppleAuthenticationFailure(
        choice.failure === 'no-credential' || choice.failure === 'timeout' ? 'unavailable' : choice.failure,
      );
    }
    return { identityToken: choice.proof, authorizationCode: choice.proof, rawNonce: choice.proof };
  },
};

export const nativeGoogleAuthenticationPort: GoogleAuthenticationPort = {
  async authorize(purpose) {
    if (!isLocalBuild()) return unavailableGoogleAuthenticationPort.authorize(purpose);
    const choice = await (await sheet()).chooseTestIdentity('Google');
    if ('failure' in choice) throw new GoogleAuthenticationFailure(choice.failure);
    return toGoogleCredential(choice.proof);
  },
  async clearState() {},
};
