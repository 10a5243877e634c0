/*
 * Keeps the sign-ins that browsers have started with a QR code and lets a signed-in user inspect,
 * approve or deny them. beginWebLogin stores an open sign-in under its transaction ID, and the
 * three handlers find it through findOpenLogin, which lets only undecided and unexpired ones pass.
 * Inspecting changes nothing. Approving or denying is final, and approving also adds a web session
 * to the account.
 */
import { randomBytes, randomUUID } from 'node:crypto';
import { WEB_QR_LOGIN_TTL_SECONDS_MAX } from '@/core/contract/links';
import { defineArea, defineState } from '../area';
import type { OperationRequest } from '../operation';
import { HttpProblem, notFound } from '../problems';
import type { State } from '../state';
import { requireLinkedIdentity } from './identities';

/** A browser that shows a QR code, and waits until the user approves the sign-in on a phone. */
export interface WebLogin {
  /**
   * Key of the sign-in in the map. The default is 32 random bytes, which are 43 characters in
   * base64url.
   */
  transactionId: string;
  browserLabel: string | null;
  approximateLocation: string | null;
  /**
   * When true, an approval must bring a credential of the Apple identity that is linked to the
   * account. Denying does not need it.
   */
  stepUpRequired: boolean;
  /**
   * In milliseconds. The sign-in is already over at this exact time.
   */
  expiresAt: number;
  state: 'open' | 'approved' | 'denied';
  /** The email address of the user who has approved or denied the sign-in. */
  email?: string;
}

const webLogins = defineState(() => new Map<string, WebLogin>());

/**
 * The options come last and replace the defaults, so a caller can create a sign-in that has
 * already expired, or one that needs the additional step.
 */
export function beginWebLogin(state: State, options: Partial<WebLogin> = {}): WebLogin {
  const login: WebLogin = {
    transactionId: randomBytes(32).toString('base64url'),
    browserLabel: 'Chrome · macOS',
    approximateLocation: '上海',
    stepUpRequired: false,
    expiresAt: state.now() + WEB_QR_LOGIN_TTL_SECONDS_MAX * 1000,
    state: 'open',
    ...options,
  };
  webLogins(state).set(login.transactionId, login);
  return login;
}

export const findWebLogin = (state: State, transactionId: string): WebLogin | undefined =>
  webLogins(state).get(transactionId);

type WebLoginOperation =
  'inspectWebQrLoginChallenge' | 'approveWebQrLoginChallenge' | 'denyWebQrLoginChallenge';

function findOpenLogin({ param, state, now }: OperationRequest<WebLoginOperation>): WebLogin {
  const login = findWebLogin(state, param('transactionId'));
  if (!login) throw notFound('web login');
  // Checked before the expiry, so a sign-in that was decided answers with 409 even after its time
  // is over.
  if (login.state !== 'open') throw new HttpProblem(409, 'WEB_QR_LOGIN_DECIDED');
  if (login.expiresAt <= now) throw new HttpProblem(410, 'WEB_QR_LOGIN_EXPIRED');
  return login;
}

export const webLoginArea = defineArea({
  handlers: {
    inspectWebQrLoginChallenge(request) {
      const { expiresAt, browserLabel, approximateLocation, stepUpRequired } = findOpenLogin(request);
      return {
        expiresAt: new Date(expiresAt).toISOString(),
        browserLabel,
        approximateLocation,
        stepUpRequired,
      };
    },

    approveWebQrLoginChallenge(request) {
      const login = findOpenLogin(request);
      const { account, body, now } = request;
      // These checks come before all changes. After a refusal the sign-in is still open, and the
      // user can try again until it expires.
      if (login.stepUpRequired) {
        if (body.stepUp?.provider !== 'apple') throw new HttpProblem(403, 'STEP_UP_REQUIRED');
        // A missing credential is passed on as an empty object, so requireLinkedIdentity has to
        // deal with it.
        requireLinkedIdentity(account, 'apple', body.stepUp.credential ?? {});
      }
      login.state = 'approved';
      login.email = account.email;
      // Builds a new array with the new session at the front. It takes label and location from the
      // sign-in, so it shows what the user saw when inspecting it.
      account.webSessions = [
        {
          sessionRef: randomUUID(),
          clientLabel: login.browserLabel,
          approximateLocation: login.approximateLocation,
          lastActiveAt: new Date(now).toISOString(),
        },
        ...account.webSessions,
      ];
    },

    denyWebQrLoginChallenge(request) {
      const login = findOpenLogin(request);
      login.state = 'denied';
      login.email = request.account.email;
    },
  },
  controls: {
    /** A browser requests a sign-in. Returns the ID that is in its QR code. */
    beginWebLogin: (state, options?: Partial<WebLogin>): string =>
      beginWebLogin(state, options).transactionId,
    // Gives undefined for an unknown ID. An expired sign-in that nobody decided still reads as
    // open, because expiry is never written to the state.
    webLoginState: (state, transactionId: string) => findWebLogin(state, transactionId)?.state,
  },
});
