import type { QueryClient } from '@tanstack/react-query';
import type { OperationId } from '@/core/contract/registry';
import { queryKeys } from './queryKeys';
import { reread } from './reread';

/** Reads again what the cache holds of these operations for one person, whatever was asked for. */
export const rereadUserRecords = (
  queryClient: QueryClient,
  userId: string,
  ...operationIds: OperationId[]
): Promise<unknown> =>
  reread(queryClient, ...operationIds.map((operationId) => queryKeys.userPrefix(userId, operationId)));
