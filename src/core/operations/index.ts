// The one door to the server: everything outside of the request layer imports from here.

export {
  ApiError,
  ContractOnlyOperationError,
  hasNeverLeft,
  isApiError,
  isGone,
  isPassing,
  isResting,
  isServerFault,
  isTransportError,
  isUnreachable,
  mayBeDone,
  TransportError,
  UnknownOperationError,
} from '@/core/contract/callErrors';
export { OPERATION_DEFINITIONS, type OperationDefinition, type OperationId } from '@/core/contract/registry';
export { createOperationClient, type OperationClient, type PathClient, unwrap } from './client';
export { mergeSignals } from './dispatch';
export { isRefusal } from './isRefusal';
export { keepsKey } from './keepsKey';
export { type Line, openLine } from './line';
export {
  GRACE_MODE_EXEMPT_OPERATIONS,
  getOperation,
  isWriteOperation,
  OPERATION_IDS,
  resolveOperation,
} from './lookup';
export { fillPath, guardMobilePath, PathNotAllowedError } from './pathGuard';
export { createPipelineFetch, type PipelineFetch, TIMEOUTS_MS } from './pipeline';
export { type Moment, serverClock } from './serverClock';
export type {
  ClientIdentity,
  Invoke,
  OperationResult,
  PipelineDependencies,
  RequestSession,
  RequestTelemetryHooks,
} from './types';
