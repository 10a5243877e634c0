// The sign-in methods of an account, and its sessions in browsers.

import {
  flag,
  id,
  listOf,
  name,
  oneOf,
  optional,
  or,
  orNull,
  type Parsed,
  record,
  text,
  typed,
} from '../parsers';
import type { ProviderProof } from './auth';
import type { DomainOperations } from './operationRecords';

const authMethods = record({
  passwordEnabled: flag,
  identities: listOf(
    record({
      provider: oneOf('apple', 'google'),
      linkedAt: optional(text),
      authorizationState: optional(text),
      unlinkable: optional(flag),
    }),
  ),
});
export type AuthMethods = Parsed<typeof authMethods>;

const webSession = record({
  sessionRef: id,
  clientLabel: orNull(name),
  approximateLocation: orNull(text),
  lastActiveAt: or(text, ''),
});
export type WebSession = Parsed<typeof webSession>;

/** A sign-in in a browser that the user has to confirm on this phone. */
const webQrLogin = record({
  expiresAt: text,
  browserLabel: orNull(name),
  approximateLocation: orNull(text),
  /** Whether the user has to sign in with Apple again to approve it. */
  stepUpRequired: flag,
});
export type WebQrLoginInspection = Parsed<typeof webQrLogin>;

/** A repeated sign-in at the provider, which proves the user's identity. */
interface StepUp {
  provider: 'apple' | 'google';
  credential: ProviderProof;
}
interface WebQrLoginDecision {
  confirmationVersion: 'web-qr-login-v1';
  stepUp?: StepUp;
}

export const securityOperations = {
  listMyAuthMethods: { response: authMethods },
  listMyAuthIdentities: { response: authMethods },
  linkMyAppleAuthIdentity: { body: typed<ProviderProof>(), response: authMethods },
  linkMyGoogleAuthIdentity: { body: typed<ProviderProof>(), response: authMethods },
  unlinkMyAppleAuthIdentity: { body: typed<ProviderProof>() },
  unlinkMyGoogleAuthIdentity: { body: typed<ProviderProof>() },
  /** The server sends an email with which the user can set a password. */
  requestMyPasswordEnrollment: { body: typed<{ stepUp: StepUp }>() },

  listMyWebSessions: { response: record({ sessions: listOf(webSession) }) },
  revokeMyWebSession: {},

  inspectWebQrLoginChallenge: { response: webQrLogin },
  approveWebQrLoginChallenge: { body: typed<WebQrLoginDecision>() },
  denyWebQrLoginChallenge: { body: typed<WebQrLoginDecision>() },
} satisfies DomainOperations;
