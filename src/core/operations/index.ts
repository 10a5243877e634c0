export {
  ApiError,
  afterUnclearAttempt,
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
export { isRejection } from './isRejection';
export { needsSameKey } from './needsSameKey';
export { type Moment, serverClock } from './serverClock';
