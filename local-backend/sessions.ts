import { randomBytes } from 'node:crypto';

const ACCESS_TOKEN_SECONDS = 15 * 60;

interface Session {
  id: string;
  accountId: string;
  accessToken: string;
  accessExpiresAt: number;
  refreshToken: string;
  /** Valid until the current one is used, so that a lost response does not sign the user out. */
  previousRefreshToken: string | null;
}

export interface IssuedTokens {
  accessToken: string;
  refreshToken: string;
  expiresIn: number;
}

/** The sessions of all users. Access tokens are short-lived, and every refresh also returns a new refresh token. */
export function createSessions() {
  const sessions = new Map<string, Session>();
  const token = () => randomBytes(24).toString('base64url');

  function issue(session: Session, now: number): IssuedTokens {
    session.accessToken = token();
    session.accessExpiresAt = now + ACCESS_TOKEN_SECONDS * 1000;
    session.refreshToken = token();
    return {
      accessToken: session.accessToken,
      refreshToken: session.refreshToken,
      expiresIn: ACCESS_TOKEN_SECONDS,
    };
  }

  return {
    refreshTokensWorkOnce: false,

    open(accountId: string, now: number): IssuedTokens {
      const session: Session = {
        id: token(),
        accountId,
        accessToken: '',
        accessExpiresAt: 0,
        refreshToken: '',
        previousRefreshToken: null,
      };
      sessions.set(session.id, session);
      return issue(session, now);
    },

    refresh(refreshToken: string, now: number): { accountId: string; tokens: IssuedTokens } | null {
      for (const session of sessions.values()) {
        if (refreshToken !== session.refreshToken && refreshToken !== session.previousRefreshToken) continue;
        session.previousRefreshToken = this.refreshTokensWorkOnce ? null : refreshToken;
        return { accountId: session.accountId, tokens: issue(session, now) };
      }
      return null;
    },

    find(accessToken: string, now: number): { id: string; accountId: string } | null {
      for (const session of sessions.values()) {
        if (session.accessToken === accessToken) return session.accessExpiresAt > now ? session : null;
      }
      return null;
    },

    close(sessionId: string): void {
      sessions.delete(sessionId);
    },

    closeAllOf(accountId: string): void {
      for (const session of sessions.values()) {
        if (session.accountId === accountId) sessions.delete(session.id);
      }
    },

    expireAccessTokens(): void {
      for (const session of sessions.values()) session.accessExpiresAt = 0;
    },

    revokeRefreshTokens(): void {
      for (const session of sessions.values()) {
        session.refreshToken = token();
        session.previousRefreshToken = null;
      }
    },
  };
}

export type Sessions = ReturnType<typeof createSessions>;
