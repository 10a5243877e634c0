import type { AuthSession, AuthSnapshot } from './types';

/**
 * Who is signed in, as everything that belongs to a person sees it: their id; null for nobody; undefined for somebody
 * whom the server has not named yet. It stays put while the session renews its tokens or cannot reach the server, and
 * is null from the moment in which somebody signs out. Never test the session's status for this.
 */
export type Principal = string | null | undefined;

export function principalIn({ status, userId }: AuthSnapshot): Principal {
  if (status === 'anonymous' || status === 'revoking') return null;
  return userId ?? undefined;
}

export const principalOf = (session: Pick<AuthSession, 'getSnapshot'>): Principal =>
  principalIn(session.getSnapshot());

/** Whether somebody is signed in whom only the server could name, and it does not answer. */
export const isOutOfReach = ({ status }: AuthSnapshot): boolean =>
  status === 'recoverable-offline' || status === 'refused';
