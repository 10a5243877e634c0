import { flag, id, number, optional, or, orNull, type Parsed, record, text, typed } from '../parsers';
import type { DomainOperations } from './operationRecords';

const tokens = record({
  accessToken: text,
  /** When null, the stored token stays valid. */
  refreshToken: orNull(text),
  /** In seconds. */
  expiresIn: number,
  user: optional(
    record({
      id: optional(id),
      email: optional(text),
      emailVerified: optional(flag),
      messagingProfileComplete: optional(flag),
    }),
  ),
});
export type AuthTokens = Parsed<typeof tokens>;

export const uniqueIdAvailability = record({
  available: flag,
  /** The ID in the form in which the server would store it. */
  normalizedUniqueId: optional(text),
  /** Why the ID cannot be used, as a text for the user. */
  reason: optional(text),
});
export type UniqueIdAvailability = Parsed<typeof uniqueIdAvailability>;

const verification = record({
  verified: flag,
  freeMonthlyGrantGranted: optional(flag),
  signupBonusGranted: optional(flag),
});
export type VerifyEmailResult = Parsed<typeof verification>;

export interface RegistrationRequest {
  email: string;
  password: string;
  uniqueId: string;
  referralCode?: string;
}

/** The result of the provider's own sign-in dialog. The app sends it on without reading it. */
export type ProviderProof = Readonly<Record<string, unknown>>;

export const authOperations = {
  login: { body: typed<{ email: string; password: string }>(), response: tokens },
  signInWithApple: { body: typed<ProviderProof>(), response: tokens },
  signInWithGoogle: { body: typed<ProviderProof>(), response: tokens },
  refreshToken: { body: typed<{ refreshToken: string }>(), response: tokens },
  logout: {},
  getRegisterUniqueIdAvailability: { query: typed<{ value: string }>(), response: uniqueIdAvailability },
  register: {
    body: typed<RegistrationRequest>(),
    /** True when the mail provider has accepted the email. It may still not arrive. */
    response: record({ verificationEmailSent: or(flag, false) }),
  },
  verifyEmail: { body: typed<{ token: string }>(), response: verification },
  resendVerification: { body: typed<{ email: string }>() },
  forgotPassword: { body: typed<{ email: string }>() },
  resetPassword: { body: typed<{ token: string; newPassword: string }>() },
} satisfies DomainOperations;
