import { createStore } from 'zustand/vanilla';
import { isApiError, isTransportError, isUnreachable } from '@/core/contract/callErrors';
import { pauseAfter } from '@/core/contract/pauseAfter';
import type { AuthTokens } from '@/core/contract/records/auth';
import { within } from '@/core/within';
import { generateInstallId, isInstallId } from './installId';
import { type Leaving, type PersonSteps, runPersonSteps } from './personSteps';
import { beginStay, endStay, pauseStay } from './stay';
import type { AuthSession, AuthSnapshot, SecureTokenStore } from './types';

export interface AuthSessionOptions {
  store: SecureTokenStore;
  transport: {
    refresh(refreshToken: string): Promise<AuthTokens>;
    /** For answers that bring tokens and do not say whose they are. */
    whoAmI?(): Promise<string>;
    logout(): Promise<void>;
  };
  /** Whether that account has been deleted. */
  hasEnded?(userId: string): Promise<boolean>;
  /** What the session's owner does itself when a person leaves, beside all that has been registered. */
  leaving?: PersonSteps;
  /** A step has failed. */
  onError?(error: unknown): void;
}

/** The longest that the next person waits for what the one before still has to say, or to clear away. */
const FAREWELL_MS = 5_000;

const LONGEST_REST_MS = 60_000;

const SIGNED_OUT = {
  status: 'anonymous',
  userId: null,
  email: null,
  emailVerified: false,
  messagingProfileComplete: null,
} as const;

/** One person's say, from their sign-in until their farewell is over. */
interface Held {
  userId: string | null;
  accessToken: string | null;
  refreshToken: string | null;
  /** The device has written the session down. */
  isKept: boolean;
  isLeaving: boolean;
}

const isRejected = (error: unknown) =>
  isApiError(error) &&
  (error.status === 401 || error.code === 'REFRESH_INVALID' || error.code === 'TOKEN_INVALID');

/** Neither a yes nor a no. */
const isOpen = (error: unknown) =>
  isTransportError(error) || (isApiError(error) && (error.status === 429 || error.status >= 500));

/** Runs what it is given one after the other, in the order in which it was given. */
function createQueue() {
  let last: Promise<unknown> = Promise.resolve();
  return <Result>(work: () => Promise<Result>): Promise<Result> => {
    const result = last.then(work);
    last = result.catch(() => {});
    return result;
  };
}

/** The one owner of who is signed in and of the tokens that prove it. */
export function createAuthSession(options: AuthSessionOptions): AuthSession {
  const { store: device, transport, hasEnded, leaving: ownSteps = {}, onError = () => {} } = options;
  const store = createStore<AuthSnapshot>(() => ({
    ...SIGNED_OUT,
    status: 'unknown',
    generation: 0,
    installId: null,
  }));
  let held: Held | null = null;
  let installId: string | null = null;
  let refreshInFlight: Promise<boolean> | null = null;
  /** A server that cannot renew the session now, and when it is asked again; `performance.now()` knows no clock. */
  let rest = { failures: 0, endsAt: 0 };
  /** Who is not here, and has left something behind: the next person may be the same one. */
  let absentUserId: string | null = null;

  // No older token lands on the device after a sign-out, and nobody comes before the one before has gone.
  const onDevice = createQueue();
  const inTurn = createQueue();

  // Rises with every sign-in and sign-out that somebody wanted: what began before has been overtaken.
  let choices = 0;
  /** Sign-ins that are still being asked for, by number. */
  const asking = new Set<number>();
  let asked = 0;

  const publish = (next: Partial<AuthSnapshot>) =>
    store.setState(({ generation }) => ({ ...next, generation: generation + 1 }));

  const clearAway = (userId: string, how: Leaving) =>
    runPersonSteps(ownSteps, ({ after }) => after?.(userId, how), { limitMs: FAREWELL_MS, onError });

  /** For the next start of the app too. */
  function rememberAbsent(userId: string | null) {
    absentUserId = userId;
    onDevice(() => device.setAbsentUser(userId)).catch(onError);
  }

  /** What somebody has left behind is there for them, and for nobody else. */
  async function clearAwayAbsent(next: string | null) {
    absentUserId ??= await onDevice(() => device.getAbsentUser()).catch(() => null);
    if (absentUserId === null || absentUserId !== next) endStay();
    if (absentUserId === null) return;
    if (absentUserId !== next) await clearAway(absentUserId, { lapsed: false, isReplaced: true });
    rememberAbsent(null);
  }

  /** From here on nobody is signed in, whatever is still to be done in their name. */
  function dismiss(person: Held, { lapsed }: Leaving) {
    person.isLeaving = true;
    if (lapsed) pauseStay();
    else endStay();
    store.setState({ status: 'revoking' });
    const cleared = onDevice(async () => {
      if (!device.amongTabs || (await sharedSession(person))) await device.clearSession();
    });
    if (person.userId) rememberAbsent(person.userId);
    return within(
      FAREWELL_MS,
      cleared.catch(() => {}),
    );
  }

  /** What the tabs of a browser share of this person; null when one of them has ended it or let somebody else in. */
  async function sharedSession(person: Held): Promise<Pick<Held, 'refreshToken'> | null> {
    const { userId } = person;
    try {
      const kept = await device.getSession();
      return kept && (!userId || kept.userId === userId) ? kept : null;
    } catch {
      return person;
    }
  }

  async function forget(person: Held, lapsed: boolean) {
    if (held === person) held = null;
    refreshInFlight = null;
    const { userId } = person;
    const isGone = !!userId && !!(await hasEnded?.(userId));
    const mayReturn = lapsed && !isGone;
    if (userId) await clearAway(userId, { lapsed: mayReturn, isGone });
    if (!mayReturn) rememberAbsent(null);
    publish(SIGNED_OUT);
  }

  /** Whoever closes the app in the middle of it is signed out all the same. */
  async function bidFarewell(person: Held) {
    await dismiss(person, { lapsed: false });
    const { userId } = person;
    if (userId) {
      await runPersonSteps(ownSteps, ({ before }) => before?.(userId), { limitMs: FAREWELL_MS, onError });
    }
    let isTold = false;
    const told = transport.logout().then(() => {
      isTold = true;
    });
    await within(
      FAREWELL_MS,
      told.catch(() => {}),
    );
    await forget(person, false);
    return isTold;
  }

  async function lapse(person: Held) {
    if (person.isLeaving) {
      person.refreshToken = null;
      return;
    }
    // The server takes them no more, not even with a request that would do without.
    person.accessToken = null;
    person.refreshToken = null;
    const cleared = dismiss(person, { lapsed: true });
    await inTurn(async () => {
      await cleared;
      if (held === person) await forget(person, true);
    });
  }

  /** Somebody without a name could open nothing of their own. */
  async function learnName(person: Held) {
    const asked = transport.whoAmI?.().then((userId) => {
      person.userId ??= userId;
    });
    await within(
      FAREWELL_MS,
      Promise.resolve(asked).catch(() => {}),
    );
  }

  async function keep(person: Held) {
    const { refreshToken, userId } = person;
    if (!refreshToken) return;
    await onDevice(async () => {
      if (!person.isLeaving) await device.setSession({ refreshToken, userId });
    });
    person.isKept = true;
  }

  /** False when somebody has signed in or out since. */
  async function arrive({ accessToken, refreshToken, user = {} }: AuthTokens, choice: number) {
    const userId = user.id ?? null;
    if (held && held.userId !== userId) await bidFarewell(held);
    if (!held && userId) await clearAwayAbsent(userId);
    if (choices !== choice) return false;

    const person: Held = { userId, accessToken, refreshToken, isKept: false, isLeaving: false };
    held = person;
    refreshInFlight = null;
    rest = { failures: 0, endsAt: 0 };
    if (!userId) {
      await learnName(person);
      await clearAwayAbsent(person.userId);
    }
    try {
      await keep(person);
    } catch {
      await dismiss(person, { lapsed: true });
      await forget(person, true);
      throw new Error('secure storage write failed; session cleared');
    }
    if (person.isLeaving) return false;
    beginStay();
    publish({
      status: 'authenticated',
      userId: person.userId,
      email: user.email ?? null,
      emailVerified: user.emailVerified ?? false,
      messagingProfileComplete: user.messagingProfileComplete ?? null,
    });
    return true;
  }

  async function refresh(): Promise<boolean> {
    const person = held;
    if (!person?.refreshToken) return false;
    const say = (status: AuthSnapshot['status']) => {
      if (!person.isLeaving) store.setState({ status });
    };
    say('refreshing');

    let tokens: AuthTokens;
    try {
      tokens = await transport.refresh(person.refreshToken);
    } catch (error) {
      if (held !== person) return false;
      if (isOpen(error) && !isUnreachable(error)) {
        const failures = rest.failures + 1;
        rest = { failures, endsAt: performance.now() + pauseAfter(error, failures, LONGEST_REST_MS) };
      }
      if (isRejected(error)) await lapse(person);
      else if (isOpen(error)) say('recoverable-offline');
      else say(person.accessToken ? 'authenticated' : 'refused');
      return false;
    }
    if (held !== person) return false;
    rest = { failures: 0, endsAt: 0 };

    const { user = {} } = tokens;
    person.accessToken = tokens.accessToken;
    person.refreshToken = tokens.refreshToken ?? person.refreshToken;
    // What they still have to say before they go needs the new token; nobody else will.
    if (person.isLeaving) return true;
    const known = person.userId;
    person.userId = user.id ?? known;
    if (!person.userId) await learnName(person);
    const isNamed = person.userId !== known;
    if (tokens.refreshToken || isNamed) {
      try {
        await keep(person);
      } catch {
        await lapse(person);
      }
      if (person.isLeaving) return false;
    }
    const before = store.getState();
    publish({
      status: 'authenticated',
      userId: person.userId,
      email: user.email ?? before.email,
      emailVerified: user.emailVerified ?? before.emailVerified,
      messagingProfileComplete: user.messagingProfileComplete ?? null,
    });
    return true;
  }

  /** Whoever has gone in one tab goes in all of them. */
  async function followTabs(person: Held): Promise<Pick<Held, 'refreshToken'> | null> {
    if (!person.isKept || person.isLeaving) return person;
    const shared = await onDevice(() => sharedSession(person));
    if (!shared) await lapse(person);
    return shared;
  }

  /** A renewal ends the token before it: each tab takes the one that the last has left. */
  async function refreshAmongTabs(): Promise<boolean> {
    const person = held;
    const shared = person && (await followTabs(person));
    if (!shared) return false;
    person.refreshToken = shared.refreshToken;
    return refresh();
  }

  const restsForMs = () => Math.max(0, rest.endsAt - performance.now());

  function refreshOnce(): Promise<boolean> {
    if (refreshInFlight) return refreshInFlight;
    if (restsForMs() > 0) return Promise.resolve(false);
    const started = Promise.resolve()
      .then(() => device.amongTabs?.(refreshAmongTabs) ?? refresh())
      .finally(() => {
        if (refreshInFlight === started) refreshInFlight = null;
      });
    refreshInFlight = started;
    return started;
  }

  function applyTokens(tokens: AuthTokens) {
    choices += 1;
    const choice = choices;
    return inTurn(() => arrive(tokens, choice));
  }

  device.whenDeletedElsewhere?.(() => held && followTabs(held));

  return {
    store,
    getSnapshot: store.getState,
    subscribe: (listener) => store.subscribe(listener),

    async bootstrap() {
      const [storedId, kept] = await Promise.all([device.getInstallId(), device.getSession()]);
      const id = storedId && isInstallId(storedId) ? storedId : generateInstallId();
      if (id !== storedId) await device.setInstallId(id);
      installId = id;
      if (kept) {
        held = { ...kept, accessToken: null, isKept: true, isLeaving: false };
        beginStay();
      }
      store.setState({
        installId,
        userId: kept?.userId ?? null,
        status: kept ? 'refreshing' : 'anonymous',
      });
      if (kept) await refreshOnce();
      return store.getState();
    },

    getInstallId() {
      if (!installId) throw new Error('auth session not bootstrapped');
      return installId;
    },
    getAccessToken: () => held?.accessToken ?? null,
    hasRefresh: () => !!held?.refreshToken,
    refreshOnce,
    restsForMs,

    async signIn(ask) {
      asked += 1;
      const number = asked;
      const choice = choices;
      asking.add(number);
      let tokens: AuthTokens;
      try {
        tokens = await ask();
      } finally {
        asking.delete(number);
      }
      if (choices !== choice || [...asking].some((other) => other > number)) return false;
      return applyTokens(tokens);
    },
    applyTokens,

    setMessagingProfileComplete(value, generation) {
      if (store.getState().generation === generation) store.setState({ messagingProfileComplete: value });
    },

    async logout() {
      choices += 1;
      // At once, although others may still be on their way out.
      if (held) dismiss(held, { lapsed: false });
      return inTurn(async () => !held || bidFarewell(held));
    },

    async clearLocal() {
      if (held) await lapse(held);
    },
  };
}
