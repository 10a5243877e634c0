import { infiniteQueryOptions, queryOptions, useInfiniteQuery, useQuery } from '@tanstack/react-query';
import { type OperationQueryKey, queryKeys } from '@/core/cache/queryKeys';
import { callServer } from '@/core/callServer';
import type { Answer, Params, ServerOperation } from '@/core/contract/serverOperations';
import type { CallArguments } from '@/core/operations/serverCall';
import { usePrincipal } from '@/core/services';

// What the server owns, as screens read it through the cache.

interface Settings {
  enabled?: boolean;
  /** In milliseconds. Left out, the cache's own holds. */
  staleTime?: number;
  refetchInterval?: number;
}
type Options<Id extends ServerOperation> = Settings &
  (Partial<Params<Id>> extends Params<Id> ? { params?: Params<Id> } : { params: Params<Id> });
type Arguments<Id extends ServerOperation> =
  Partial<Options<Id>> extends Options<Id> ? [options?: Options<Id>] : [options: Options<Id>];

const load = <Id extends ServerOperation>(operationId: Id, params?: object) =>
  callServer(operationId, ...([{ params }] as unknown as CallArguments<Id>));

const recordOf = <Id extends ServerOperation>(
  queryKey: OperationQueryKey,
  operationId: Id,
  params?: object,
) => queryOptions({ queryKey, queryFn: () => load(operationId, params) });

/** For the query client: `fetchQuery(userQuery(userId, 'getMe'))`, or its `queryKey` for what is in the cache. */
export const userQuery = <Id extends ServerOperation>(userId: string, operationId: Id, params?: Params<Id>) =>
  recordOf(queryKeys.user(userId, operationId, params), operationId, params);
export const publicQuery = <Id extends ServerOperation>(operationId: Id, params?: Params<Id>) =>
  recordOf(queryKeys.public(operationId, params), operationId, params);

/** A record of the person who is signed in. It is kept for them alone, and asked for only while they are there. */
export function useUserQuery<Id extends ServerOperation>(operationId: Id, ...[options]: Arguments<Id>) {
  const userId = usePrincipal();
  const { params, enabled = true, ...settings } = options ?? {};
  return useQuery({
    ...userQuery(userId ?? 'anonymous', operationId, params),
    enabled: userId != null && enabled,
    ...settings,
  });
}

/** A record that is the same for everybody. */
export function usePublicQuery<Id extends ServerOperation>(operationId: Id, ...[options]: Arguments<Id>) {
  const { params, ...settings } = options ?? {};
  return useQuery({ ...publicQuery(operationId, params), ...settings });
}

/** The operations that answer in pages, each of which names the next. */
type PagedOperation = {
  [Id in ServerOperation]: 'nextCursor' extends keyof Answer<Id> ? Id : never;
}[ServerOperation];

const nextCursorOf = (page: unknown) => (page as { nextCursor?: string | null }).nextCursor || undefined;

/** Apart from the single answer to the same question, which has another form. */
const pagesOf = <Id extends PagedOperation>(queryKey: OperationQueryKey, operationId: Id, params?: object) =>
  infiniteQueryOptions({
    queryKey: [...queryKey, 'pages'] as const,
    queryFn: ({ pageParam }) => load(operationId, { ...params, cursor: pageParam }),
    initialPageParam: undefined as string | undefined,
    getNextPageParam: nextCursorOf,
  });

/** A list of the person who is signed in, as far as its pages are loaded; `fetchNextPage` loads the next. */
export function useUserPages<Id extends PagedOperation>(operationId: Id, ...[options]: Arguments<Id>) {
  const userId = usePrincipal();
  const { params, enabled = true, ...settings } = options ?? {};
  return useInfiniteQuery({
    ...pagesOf(queryKeys.user(userId ?? 'anonymous', operationId, params), operationId, params),
    enabled: userId != null && enabled,
    ...settings,
  });
}

/** A list that is the same for everybody. */
export function usePublicPages<Id extends PagedOperation>(operationId: Id, ...[options]: Arguments<Id>) {
  const { params, ...settings } = options ?? {};
  return useInfiniteQuery({
    ...pagesOf(queryKeys.public(operationId, params), operationId, params),
    ...settings,
  });
}
