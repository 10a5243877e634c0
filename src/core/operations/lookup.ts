import { OPERATION_DEFINITIONS, type OperationDefinition, type OperationId } from '@/core/contract/registry';

export type ResolvedOperation = { operationId: OperationId } & Omit<
  OperationDefinition,
  'streamProfile' | 'binaryProfile'
>;

export const OPERATION_IDS = Object.keys(OPERATION_DEFINITIONS) as OperationId[];

/** Operations that still work while an account deletion is pending. */
export const GRACE_MODE_EXEMPT_OPERATIONS: ReadonlySet<OperationId> = new Set<OperationId>([
  'cancelAccountDeletionRequest',
  'getCurrentAccountDeletionRequest',
  'logout',
  'refreshToken',
  'getMe',
  'exportMyAccountData',
]);

/** A 401 from these is about what was sent, such as a password. It does not mean that the access token has expired. */
export const REFRESH_EXCLUDED_OPERATIONS: ReadonlySet<OperationId> = new Set<OperationId>([
  'login',
  'refreshToken',
  'register',
  'verifyEmail',
  'resendVerification',
  'forgotPassword',
  'resetPassword',
]);

/** The only operations that are sent when the server requires an upgrade of the app. */
export const UPGRADE_RECOVERY_OPERATIONS: ReadonlySet<OperationId> = new Set<OperationId>([
  'getProductVersion',
  'getPublicRuntimeConfig',
  'refreshToken',
  'logout',
]);

export function getOperation(operationId: OperationId): ResolvedOperation {
  const { streamProfile: _stream, binaryProfile: _binary, ...columns } = OPERATION_DEFINITIONS[operationId];
  return { operationId, ...columns };
}

interface Match {
  operation: ResolvedOperation;
  pattern: RegExp;
  literals: number;
}

const PLACEHOLDER = /^\{[^}]+\}(\.[a-z0-9]+)?$/;
const escaped = (text: string) => text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');

function compile(operationId: OperationId): Match {
  const operation = getOperation(operationId);
  let literals = 0;
  const pattern = operation.path.split('/').map((segment) => {
    const placeholder = PLACEHOLDER.exec(segment);
    if (placeholder) return `[^/]+${escaped(placeholder[1] ?? '')}`;
    literals += 1;
    return escaped(segment);
  });
  return { operation, pattern: new RegExp(`^${pattern.join('/')}$`), literals };
}

const addressOf = (method: string, path: string) => `${method} ${path}`;
/**
 * The method and the number of segments. Both are the same for a path and its template, because a placeholder fills
 * exactly one segment. So a path is only compared with templates of the same shape.
 */
const shapeOf = (method: string, path: string) => `${method} ${path.split('/').length}`;

let literal: Map<string, OperationId> | undefined;
let matches: Map<string, Match[]> | undefined;

function compileAll(): Map<string, Match[]> {
  const all = OPERATION_IDS.map(compile).sort((a, b) => b.literals - a.literals);
  const byShape = new Map<string, Match[]>();
  for (const match of all) {
    const shape = shapeOf(match.operation.method, match.operation.path);
    byShape.set(shape, [...(byShape.get(shape) ?? []), match]);
  }
  return byShape;
}

/** Finds the operation of a method and a path; null if there is none. A literal segment wins over a placeholder. */
export function resolveOperation(method: string, pathname: string): ResolvedOperation | null {
  const wanted = method.toLowerCase();
  // Most paths have no placeholders. The patterns for the others are compiled only when needed, because that takes
  // time.
  literal ??= new Map(
    OPERATION_IDS.map((id) => [
      addressOf(OPERATION_DEFINITIONS[id].method, OPERATION_DEFINITIONS[id].path),
      id,
    ]),
  );
  const operationId = literal.get(addressOf(wanted, pathname));
  if (operationId) return getOperation(operationId);

  matches ??= compileAll();
  const match = matches.get(shapeOf(wanted, pathname))?.find(({ pattern }) => pattern.test(pathname));
  return match ? { ...match.operation } : null;
}

export const isContractOnly = (operation: Pick<ResolvedOperation, 'runtimeStatus'>) =>
  operation.runtimeStatus === 'contract_only_runtime_pending';

export const isWriteOperation = (operation: Pick<ResolvedOperation, 'method'>) =>
  operation.method !== 'get' && operation.method !== 'head';
