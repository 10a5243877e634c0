import { type QueryFunction, type UseQueryResult, useQuery } from '@tanstack/react-query';
import { type OperationQueryKey, type QueryParameters, queryKeys } from '@/core/cache/queryKeys';
import type { OperationId } from '@/core/operations';
import { usePrincipal } from '@/core/services';

export interface OperationQueryOptions {
  params?: QueryParameters;
  enabled?: boolean;
  /** Left out, the cache's own holds. */
  staleTime?: number;
}

/** A record of the user who is signed in. It is kept for them alone, and asked for only while they are there. */
export function usePrivateQuery<Data>(
  operationId: OperationId,
  queryFn: QueryFunction<Data, OperationQueryKey>,
  { params, enabled = true, ...options }: OperationQueryOptions = {},
): UseQueryResult<Data> {
  const userId = usePrincipal();
  return useQuery({
    queryKey: queryKeys.user(userId ?? 'anonymous', operationId, params),
    queryFn,
    enabled: !!userId && enabled,
    ...options,
  });
}

/** A record that is the same for everybody. */
export function usePublicQuery<Data>(
  operationId: OperationId,
  queryFn: QueryFunction<Data, OperationQueryKey>,
  { params, enabled = true, ...options }: OperationQueryOptions = {},
): UseQueryResult<Data> {
  return useQuery({ queryKey: queryKeys.public(operationId, params), queryFn, enabled, ...options });
}
