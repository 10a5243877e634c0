import type { QueryClient } from '@tanstack/react-query';
import { OPERATION_DEFINITIONS } from '@/core/contract/registry';
import { isUserKey, type OperationQueryKey } from './queryKeys';

/**
 * For a session that could not be refreshed for a while, and now is. Refetches failed queries, and responses that
 * depend on the user but may have been loaded without a token.
 */
export const refetchAfterSessionRefresh = (queryClient: QueryClient): Promise<void> =>
  queryClient.invalidateQueries({
    predicate({ state, queryKey }) {
      const [, operationId] = queryKey as unknown as OperationQueryKey;
      const dependsOnUser = isUserKey(queryKey) && OPERATION_DEFINITIONS[operationId]?.auth === 'optional';
      return state.status === 'error' || dependsOnUser;
    },
  });
