import type { QueryClient } from '@tanstack/react-query';
import type { AccountDeletionRequest, MeRecord } from '@/core/contract/records/account';
import { storeAccountDeletion } from '@/core/session/accountDeletion';
import { gatewayStore } from '@/core/session/gatewayStore';
import { queryKeys } from './queryKeys';

type Deletion = Pick<AccountDeletionRequest, 'requestId' | 'status' | 'scheduledPurgeAt'>;

/**
 * Every answer that tells how the account stands to its deletion also decides whether the app sends writes: a request
 * that was taken back in some other place holds nothing up here.
 */
export function trackAccountDeletion(queryClient: QueryClient, isHere: (userId: string) => boolean): void {
  queryClient.getQueryCache().subscribe((event) => {
    if (event.type !== 'updated' || event.action.type !== 'success') return;
    const [scope, operationId] = event.query.queryKey;
    if (operationId !== 'getMe' && operationId !== 'getCurrentAccountDeletionRequest') return;
    const userId = queryKeys.ownerOf(scope);
    if (userId === null || !isHere(userId)) return;

    const answer: unknown = event.query.state.data;
    const deletion = (operationId === 'getMe' ? (answer as MeRecord).accountDeletion : answer) as
      | Deletion
      | null
      | undefined;
    const { enterGraceMode, exitGraceMode } = gatewayStore.getState();
    if (deletion?.status === 'pending' || deletion?.status === 'processing') {
      const { requestId, status, scheduledPurgeAt } = deletion;
      enterGraceMode({ requestId, status, scheduledPurgeAt });
      storeAccountDeletion(userId, scheduledPurgeAt);
    } else {
      exitGraceMode();
      storeAccountDeletion(userId, null);
    }
  });
}
