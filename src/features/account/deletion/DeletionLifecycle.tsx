import { useUserQuery } from '@/core/serverQueries';
import { useDeletionPending } from '@/core/session/gatewayStore';
import { CHANGED_ELSEWHERE } from '@/features/me/changedElsewhere';

/** Follows the account while it waits for its deletion: once that is taken back on another phone, it can write here too. */
export function DeletionLifecycle() {
  useUserQuery('getMe', {
    ...CHANGED_ELSEWHERE,
    enabled: useDeletionPending() !== null,
    refetchOnWindowFocus: () => 'always',
  });
  return null;
}
