import type { AuthSnapshot } from './types';

/**
 * Who is signed in, as everything that belongs to a person sees it: screens behind a sign-in, private queries,
 * playback, typed text. It stays put while the session renews its tokens or cannot reach the server, and changes
 * only when another person signs in or the session ends. Never test the session's status for this.
 */
export function signedInUserId(snapshot: AuthSnapshot): string | null {
  return snapshot.status === 'unknown' || snapshot.status === 'anonymous' ? null : snapshot.userId;
}
