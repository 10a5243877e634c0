import type { QueryClient } from '@tanstack/react-query';
import type { AccountDeletionRequest, MeRecord } from '@/core/contract/records/account';
import { storeAccountDeletion } from '@/core/session/accountDeletion';
import { gatewayStore } from '@/core/session/gatewayStore';
import { queryKeys } from './queryKeys';

type Deletion = Pick<AccountDeletionRequest, 'requestId' | 'status' | 'scheduledPurgeAt'>;

/**
 * Every response that contains the state of an account deletion updates the app: while a deletion is pending, writes
 * are not sent. The user may have cancelled it on another device.
 */
export function trackAccountDeletion(
  queryClient: QueryClient,
  isCurrentUser: (userId: string) => boolean,
): void {
  queryClient.getQueryCache().subscribe((event) => {
    if (event.type !== 'updated' || event.action.type !== 'success') return;
    const [scope, operationId] = event.query.queryKey;
    if (operationId !== 'getMe' && operationId !== 'getCurrentAccountDeletionRequest') return;
    const userId = queryKeys.userIdOf(scope);
    if (userId === null || !isCurrentUser(userId)) return;

    const data: unknown = event.query.state.data;
    const deletion = (operationId === 'getMe' ? (data as MeRecord).accountDeletion : data) as
      | Deletion
      | null
      | undefined;
    const { enterGraceMode, exitGraceMode } = gatewayStore.getState();
    if (deletion?.status === 'pending' || deletion?.status === 'processing') {
      const { requestId, status, scheduledPurgeAt } = deletion;
      enterGraceMode({ requestId, status, scheduledPurgeAt });
      storeAccountDeletion(userId, scheduledPurgeAt ? { requestId, endsAt: scheduledPurgeAt } : null);
    } else {
      exitGraceMode();
      storeAccountDeletion(userId, null);
    }
  });
}
