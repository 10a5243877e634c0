import { useUserQuery } from '@/core/serverQueries';
import { useDeletionPending } from '@/core/session/gatewayStore';
import { CHANGED_ELSEWHERE } from '@/features/me/changedElsewhere';

/**
 * Refetches the account whenever the user returns to the app while a deletion is scheduled: it may have been cancelled
 * on another device, and then this device may write again.
 */
export function DeletionLifecycle() {
  useUserQuery('getMe', {
    ...CHANGED_ELSEWHERE,
    enabled: useDeletionPending() !== null,
    refetchOnWindowFocus: () => 'always',
  });
  return null;
}
