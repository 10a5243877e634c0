import type { AppleAuthenticationPort, AppleCredential, GoogleAuthenticationPort } from './types';

export type AppleFailureKind =
  | 'cancelled'
  /** The device does not support Apple sign-in. */
  | 'platform-unavailable'
  | 'unavailable'
  | 'credential-incomplete'
  | 'failed';

export type GoogleFailureKind =
  | 'cancelled'
  | 'credential-incomplete'
  /** There is no Google account on the device. */
  | 'no-credential'
  | 'timeout'
  | 'unavailable';

export class AppleAuthenticationFailure extends Error {
  override readonly name = 'AppleAuthenticationFailure';

  constructor(readonly kind: AppleFailureKind) {
    super(`Apple sign-in: ${kind}`);
  }
}

export class GoogleAuthenticationFailure extends Error {
  override readonly name = 'GoogleAuthenticationFailure';

  constructor(readonly kind: GoogleFailureKind) {
    super(`Google sign-in: ${kind}`);
  }
}

export const isPlatformUnavailableAppleFailure = (error: unknown): boolean =>
  error instanceof AppleAuthenticationFailure && error.kind === 'platform-unavailable';

const createFailingApplePort = (kind: AppleFailureKind): AppleAuthenticationPort => ({
  isAvailable: async () => false,
  async authorize() {
    throw new AppleAuthenticationFailure(kind);
  },
});

/** Only Apple devices support Apple sign-in. */
export const androidAppleAuthenticationPort = createFailingApplePort('platform-unavailable');
export const unavailableAppleAuthenticationPort = createFailingApplePort('unavailable');

export const unavailableGoogleAuthenticationPort: GoogleAuthenticationPort = {
  async authorize() {
    throw new GoogleAuthenticationFailure('unavailable');
  },
  async clearState() {},
};

/** The functions of the device that Apple sign-in needs. */
export interface AppleAuthenticationAdapters {
  bridge: {
    isAvailable(): Promise<boolean>;
    /** Throws an AppleAuthenticationFailure. */
    signIn(hashedNonce: string): Promise<{ identityToken: string | null; authorizationCode: string | null }>;
  };
  nonce: {
    generate(): string;
    hash(rawNonce: string): Promise<string>;
  };
}

/** Apple signs the hash of a nonce into its token. The server receives the nonce itself and compares the hashes. */
export const createAppleAuthenticationPort = ({
  bridge,
  nonce,
}: AppleAuthenticationAdapters): AppleAuthenticationPort => ({
  isAvailable: bridge.isAvailable,
  async authorize(): Promise<AppleCredential> {
    if (!(await bridge.isAvailable())) throw new AppleAuthenticationFailure('platform-unavailable');
    const rawNonce = nonce.generate();
    const { identityToken, authorizationCode } = await bridge.signIn(await nonce.hash(rawNonce));
    if (!identityToken || !authorizationCode) throw new AppleAuthenticationFailure('credential-incomplete');
    return { identityToken, authorizationCode, rawNonce };
  },
});

/** The form in which the server expects Google's token. */
export const toGoogleCredential = (idToken: string) => ({ idToken });

/** The functions of the device that Google sign-in needs. Both throw a GoogleAuthenticationFailure. */
export interface GoogleAuthenticationBridge {
  signIn(): Promise<{ idToken: string | null }>;
  signOut(): Promise<void>;
}

export const createGoogleAuthenticationPort = (
  bridge: GoogleAuthenticationBridge,
): GoogleAuthenticationPort => ({
  async authorize() {
    // Without a sign-out, Google would use the last account again, with its old token and without asking the user.
    await bridge.signOut().catch(() => {});
    const { idToken } = await bridge.signIn();
    if (!idToken) throw new GoogleAuthenticationFailure('credential-incomplete');
    return toGoogleCredential(idToken);
  },
  clearState: bridge.signOut,
});
