import type { OperationId } from '@/core/operations';

export type QueryParameters = Record<string, unknown>;
/** The scope (a user or "public"), the operation and its parameters. */
export type OperationQueryKey = readonly [
  scope: string,
  operationId: OperationId,
  parameters: QueryParameters,
];

const USER_SCOPE = 'user:';

/** The order of the parameters makes no difference. */
function normalise(parameters: object = {}): QueryParameters {
  return Object.fromEntries(
    Object.entries(parameters)
      .filter(([, value]) => value !== undefined)
      .sort(([a], [b]) => (a < b ? -1 : 1)),
  );
}

export const queryKeys = {
  public: (operationId: OperationId, parameters?: object): OperationQueryKey => [
    'public',
    operationId,
    normalise(parameters),
  ],
  /** Removed at the sign-out. While no user is signed in, use "anonymous" and keep the query disabled. */
  user: (userId: string, operationId: OperationId, parameters?: object): OperationQueryKey => [
    `${USER_SCOPE}${userId}`,
    operationId,
    normalise(parameters),
  ],
  /** Matches all queries of the operation for this user. */
  userPrefix: (userId: string, operationId: OperationId) => [`${USER_SCOPE}${userId}`, operationId] as const,
  /** The user ID in a scope. Null for public data. */
  userIdOf: (scope: unknown): string | null =>
    typeof scope === 'string' && scope.startsWith(USER_SCOPE) ? scope.slice(USER_SCOPE.length) : null,
  /** Matches all queries of the operation in this scope. */
  prefix: (scope: string, operationId: OperationId) => [scope, operationId] as const,
};

export const isUserKey = ([scope]: readonly unknown[]): boolean => queryKeys.userIdOf(scope) !== null;
