// The one door to the server: everything outside of the request layer imports from here.

export {
  ApiError,
  ContractOnlyOperationError,
  hasNeverLeft,
  isApiError,
  isTransportError,
  isUnreachable,
  TransportError,
} from '@/core/contract/callErrors';
export type { OperationId } from '@/core/contract/registry';
export { createOperationClient, type OperationClient, unwrap } from './client';
export { type Line, openLine } from './line';
export { getOperation } from './lookup';
export { fillPath } from './pathGuard';
export { type PipelineFetch, TIMEOUTS_MS } from './pipeline';
export { serverClock } from './serverClock';
export type {
  ClientIdentity,
  Invoke,
  OperationResult,
  PipelineDependencies,
  RequestSession,
  RequestTelemetryHooks,
} from './types';
