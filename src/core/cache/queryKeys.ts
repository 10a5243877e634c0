import type { OperationId } from '@/core/operations';

export type QueryParameters = Record<string, unknown>;
/** Whose data it is, which operation answers it, and with which parameters. */
export type OperationQueryKey = readonly [
  scope: string,
  operationId: OperationId,
  parameters: QueryParameters,
];

const USER_SCOPE = 'user:';

/** The same parameters give the same key, in whatever order they are named. */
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
  /** Goes away with the user. While nobody is signed in, use "anonymous" and keep the query disabled. */
  user: (userId: string, operationId: OperationId, parameters?: object): OperationQueryKey => [
    `${USER_SCOPE}${userId}`,
    operationId,
    normalise(parameters),
  ],
  /** Matches every entry of the operation for that person. */
  userPrefix: (userId: string, operationId: OperationId) => [`${USER_SCOPE}${userId}`, operationId] as const,
  /** The person whose entry it is; null for one that is everybody's. */
  ownerOf: (scope: unknown): string | null =>
    typeof scope === 'string' && scope.startsWith(USER_SCOPE) ? scope.slice(USER_SCOPE.length) : null,
  /** Matches every entry of the operation in that scope. */
  prefix: (scope: string, operationId: OperationId) => [scope, operationId] as const,
};

export const isPrivateKey = ([scope]: readonly unknown[]): boolean => queryKeys.ownerOf(scope) !== null;
