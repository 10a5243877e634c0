import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { generateInstallId, isApiError, isTransportError } from '@/core/operations';
import type { AuthSession, AuthSnapshot, AuthTokens, PrincipalChange, SecureTokenStore } from './types';

export interface AuthSessionOptions {
  store: SecureTokenStore;
  transport: {
    refresh(refreshToken: string): Promise<AuthTokens>;
    logout(): Promise<void>;
  };
  events?: { onPrincipalChange(change: PrincipalChange): Promise<void> };
}

const SIGNED_OUT = {
  status: 'anonymous',
  userId: null,
  email: null,
  emailVerified: false,
  messagingProfileComplete: null,
} as const;

const isRejected = (error: unknown) =>
  isApiError(error) &&
  (error.status === 401 || error.code === 'REFRESH_INVALID' || error.code === 'TOKEN_INVALID');

const isOutOfReach = (error: unknown) =>
  isTransportError(error) || (isApiError(error) && (error.status === 429 || error.status >= 500));

/** The one owner of who is signed in and of the tokens that prove it. */
export function createAuthSession({ store: device, transport, events }: AuthSessionOptions): AuthSession {
  const store = createStore<AuthSnapshot>(() => ({
    ...SIGNED_OUT,
    status: 'unknown',
    generation: 0,
    installId: null,
  }));
  let accessToken: string | null = null;
  let refreshToken: string | null = null;
  let installId: string | null = null;
  let refreshInFlight: Promise<boolean> | null = null;

  // Rises the moment somebody signs in or out. Whatever began before that has lost its say.
  let era = 0;
  const beginEra = () => {
    refreshInFlight = null;
    era += 1;
    return era;
  };

  // The device is written in the order in which it was asked, so no older token lands after a sign-out.
  let lastWrite: Promise<unknown> = Promise.resolve();
  function inOrder<Result>(access: () => Promise<Result>): Promise<Result> {
    const result = lastWrite.then(access);
    lastWrite = result.catch(() => {});
    return result;
  }

  async function announce(previousUserId: string | null, nextUserId: string | null) {
    if (previousUserId !== nextUserId) await events?.onPrincipalChange({ previousUserId, nextUserId });
  }

  async function clearLocal() {
    beginEra();
    const previousUserId = store.getState().userId;
    accessToken = null;
    refreshToken = null;
    await inOrder(() => device.clearRefreshToken()).catch(() => {});
    store.setState(({ generation }) => ({ ...SIGNED_OUT, generation: generation + 1 }));
    await announce(previousUserId, null);
  }

  /** False when somebody signed in or out while the device was writing. */
  async function keepTokens(tokens: AuthTokens, startedIn: number): Promise<boolean> {
    const next = tokens.refreshToken;
    if (next) {
      try {
        await inOrder(() => device.setRefreshToken(next));
      } catch {
        if (era === startedIn) await clearLocal();
        throw new Error('secure storage write failed; session cleared');
      }
      if (era !== startedIn) return false;
      refreshToken = next;
    }
    accessToken = tokens.accessToken;
    return true;
  }

  async function publishSignedIn(
    { user }: AuthTokens,
    previous: Pick<AuthSnapshot, 'userId' | 'email' | 'emailVerified'>,
  ) {
    const userId = user?.id ?? previous.userId;
    store.setState(({ generation }) => ({
      status: 'authenticated',
      userId,
      email: user?.email ?? previous.email,
      emailVerified: user?.emailVerified ?? previous.emailVerified,
      messagingProfileComplete: user?.messagingProfileComplete ?? null,
      generation: generation + 1,
    }));
    await announce(previous.userId, userId);
  }

  async function refresh(): Promise<boolean> {
    const startedIn = era;
    const token = refreshToken ?? (await inOrder(() => device.getRefreshToken()));
    if (era !== startedIn) return false;
    if (!token) {
      store.setState({ status: 'anonymous' });
      return false;
    }
    store.setState({ status: 'refreshing' });

    let tokens: AuthTokens;
    try {
      tokens = await transport.refresh(token);
    } catch (error) {
      if (era !== startedIn) return false;
      if (isRejected(error)) await clearLocal();
      else if (accessToken && !isOutOfReach(error)) store.setState({ status: 'authenticated' });
      else store.setState({ status: 'recoverable-offline' });
      return false;
    }

    if (era !== startedIn) return false;
    const kept = await keepTokens(tokens, startedIn).catch(() => false);
    if (kept) await publishSignedIn(tokens, store.getState());
    return kept;
  }

  function refreshOnce(): Promise<boolean> {
    if (refreshInFlight) return refreshInFlight;
    const started = Promise.resolve()
      .then(refresh)
      .finally(() => {
        if (refreshInFlight === started) refreshInFlight = null;
      });
    refreshInFlight = started;
    return started;
  }

  return {
    store,
    getSnapshot: store.getState,
    subscribe: (listener) => store.subscribe(listener),

    async bootstrap() {
      const [storedId, storedToken] = await Promise.all([device.getInstallId(), device.getRefreshToken()]);
      const id = storedId || generateInstallId();
      if (!storedId) await device.setInstallId(id);
      installId = id;
      refreshToken = storedToken;
      store.setState({ installId });
      if (refreshToken) await refreshOnce();
      else store.setState({ status: 'anonymous' });
      return store.getState();
    },

    getInstallId() {
      if (!installId) throw new Error('auth session not bootstrapped');
      return installId;
    },
    getAccessToken: () => accessToken,
    hasRefresh: () => refreshToken !== null,
    refreshOnce,

    async applyTokens(tokens) {
      const startedIn = beginEra();
      const { userId } = store.getState();
      if (await keepTokens(tokens, startedIn)) {
        await publishSignedIn(tokens, { userId, email: null, emailVerified: false });
      }
    },

    setMessagingProfileComplete(value, generation) {
      if (store.getState().generation === generation) store.setState({ messagingProfileComplete: value });
    },

    async logout() {
      const startedIn = era;
      store.setState({ status: 'revoking' });
      await transport.logout().catch(() => {});
      if (era === startedIn) await clearLocal();
    },
    clearLocal,
  };
}

export function useAuthSnapshotFrom<Selected>(
  session: AuthSession,
  selector: (snapshot: AuthSnapshot) => Selected,
): Selected {
  return useStore(session.store, selector);
}
