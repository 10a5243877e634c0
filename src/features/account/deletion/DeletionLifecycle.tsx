import { useUserQuery } from '@/core/serverQueries';
import { useDeletionPending } from '@/core/session/gatewayStore';
import { CHANGED_ELSEWHERE_MS } from '@/features/me/changedElsewhere';

/**
 * Refetches the account whenever the user returns to the app while a deletion is scheduled: it may have been cancelled
 * on another device, and then this device may write again.
 */
export function DeletionLifecycle() {
  useUserQuery('getMe', {
    refetchInterval: CHANGED_ELSEWHERE_MS,
    enabled: useDeletionPending() !== null,
    refetchOnWindowFocus: () => 'always',
  });
  return null;
}
