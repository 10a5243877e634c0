import type { QueryClient } from '@tanstack/react-query';
import type { OperationId } from '@/core/contract/registry';
import { queryKeys } from './queryKeys';

/**
 * What the cache holds of these operations for one person, whatever was asked for, counts as old. What is on the screen
 * is read again at once, and the promise waits for that.
 */
export const rereadUserRecords = (
  queryClient: QueryClient,
  userId: string,
  ...operationIds: OperationId[]
): Promise<unknown> =>
  Promise.all(
    operationIds.map((operationId) => {
      const [scope] = queryKeys.user(userId, operationId);
      return queryClient.invalidateQueries({ queryKey: queryKeys.prefix(scope, operationId) });
    }),
  );
