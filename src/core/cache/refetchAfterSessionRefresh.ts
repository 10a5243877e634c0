import type { QueryClient } from '@tanstack/react-query';
import { OPERATION_DEFINITIONS } from '@/core/contract/registry';
import { isPrivateKey, type OperationQueryKey } from './queryKeys';

/**
 * For a session that could not be renewed for a while, and now is. What has failed without it is read again, and so is
 * what the server has meanwhile told a person as if they were nobody.
 */
export const refetchAfterSessionRefresh = (queryClient: QueryClient): Promise<void> =>
  queryClient.invalidateQueries({
    predicate({ state, queryKey }) {
      const [, operationId] = queryKey as unknown as OperationQueryKey;
      const isVisit = isPrivateKey(queryKey) && OPERATION_DEFINITIONS[operationId]?.auth === 'optional';
      return state.status === 'error' || isVisit;
    },
  });
