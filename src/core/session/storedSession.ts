import { createQueue } from './createQueue';
import type { ActiveSession, SecureTokenStore } from './types';

/**
 * What the device has stored of the session. Reads and writes run one at a time, so that a late token is not stored after
 * a sign-out.
 */
export function createStoredSession(device: SecureTokenStore, onError: (error: unknown) => void) {
  const queue = createQueue();
  /** The last user, while their data is still on the device. The same user may sign in again and need it. */
  let previousUserId: string | null = null;

  async function readShared(session: ActiveSession): Promise<Pick<ActiveSession, 'refreshToken'> | null> {
    const { userId } = session;
    try {
      const stored = await device.getSession();
      return stored && (!userId || stored.userId === userId) ? stored : null;
    } catch {
      return session;
    }
  }

  return {
    async save(session: ActiveSession): Promise<void> {
      const { refreshToken, userId } = session;
      if (!refreshToken) return;
      await queue(async () => {
        if (!session.isSigningOut) await device.setSession({ refreshToken, userId });
      });
      session.isStored = true;
    },

    delete: (session: ActiveSession): Promise<void> =>
      queue(async () => {
        if (!device.withStorageLock || (await readShared(session))) await device.clearSession();
      }),

    /** The session that all browser tabs share; null when another tab has signed this user out, or another user in. */
    findShared: (session: ActiveSession) => queue(() => readShared(session)),

    async getPreviousUser(): Promise<string | null> {
      previousUserId ??= await queue(() => device.getPreviousUser()).catch(() => null);
      return previousUserId;
    },

    /** Stored too, because the app may restart before the next sign-in. */
    setPreviousUser(userId: string | null): void {
      previousUserId = userId;
      queue(() => device.setPreviousUser(userId)).catch(onError);
    },
  };
}

export type StoredSessionAccess = ReturnType<typeof createStoredSession>;
