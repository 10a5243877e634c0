export {
  ApiError,
  ContractOnlyOperationError,
  hasRetryTime,
  isApiError,
  isNotFound,
  isServerError,
  isServerUnavailable,
  isSessionExpired,
  isTemporary,
  isTransportError,
  isUnreachable,
  mayHaveSucceeded,
  TransportError,
  UnknownOperationError,
  wasNeverSent,
} from '@/core/contract/callErrors';
export { OPERATION_DEFINITIONS, type OperationDefinition, type OperationId } from '@/core/contract/registry';
export {
  createOperationClient,
  type OperationClient,
  type PathClient,
  type PipelineFetch,
  unwrap,
} from './client';
export { type Connection, openConnection } from './connection';
export { isRejection } from './isRejection';
export {
  GRACE_MODE_EXEMPT_OPERATIONS,
  getOperation,
  isWriteOperation,
  OPERATION_IDS,
  resolveOperation,
} from './lookup';
export { needsSameKey } from './needsSameKey';
export { fillPath, guardMobilePath, PathNotAllowedError } from './pathGuard';
export { type Moment, serverClock } from './serverClock';
export { mergeSignals, TIMEOUTS_MS } from './timeouts';
export type {
  ClientIdentity,
  Invoke,
  OperationResult,
  PipelineDependencies,
  RequestSession,
  RequestTelemetryHooks,
} from './types';
