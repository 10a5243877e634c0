import { isApiError, TransportError } from '@/core/contract/callErrors';
import { OPERATION_DEFINITIONS, type OperationId } from '@/core/contract/registry';
import {
  type Body,
  hasResponseData,
  INVALID,
  isNullOn404,
  type Params,
  parseResponseData,
  type ResponseData,
  type ServerOperation,
} from '@/core/contract/serverOperations';
import { unwrap } from './client';
import { newIdempotencyKey } from './idempotencyKey';
import { isWriteOperation } from './lookup';
import type { Invoke, InvokeOptions, OperationResult } from './types';

interface CommonOptions {
  /**
   * The idempotency key: the server performs requests with the same key only once. A retry passes the key of the first
   * attempt. By default, every write gets a new one.
   */
  key?: string;
  /** The version that the change is based on, if the body does not contain it. */
  ifMatch?: string | number;
  signal?: AbortSignal;
}

type IsOptional<Part> = Part extends undefined ? true : Partial<Part> extends Part ? true : false;
type OptionsPart<Name extends string, Part> =
  IsOptional<Part> extends true ? { [Each in Name]?: Part } : { [Each in Name]: Part };

/** `params` has the values for the placeholders of the path. All others go into the query string. */
export type CallOptions<Id extends ServerOperation> = CommonOptions &
  OptionsPart<'params', Params<Id>> &
  OptionsPart<'body', Body<Id>>;

export type CallArguments<Id extends ServerOperation> =
  Partial<CallOptions<Id>> extends CallOptions<Id> ? [options?: CallOptions<Id>] : [options: CallOptions<Id>];

type Values = Record<string, string | number>;

function toInvokeOptions(
  operationId: OperationId,
  { params = {}, body, key, ifMatch, signal }: CommonOptions & { params?: Values; body?: unknown },
): InvokeOptions {
  const definition = OPERATION_DEFINITIONS[operationId];
  const path: Values = {};
  const query: Values = {};
  for (const [name, value] of Object.entries(params)) {
    (definition.path.includes(`{${name}}`) ? path : query)[name] = value;
  }
  const isFile = definition.transport === 'binary';
  const header = {
    ...(isFile && { Accept: '*/*' }),
    ...(isWriteOperation(definition) && { 'Idempotency-Key': key ?? newIdempotencyKey() }),
    ...(ifMatch !== undefined && { 'If-Match': String(ifMatch) }),
  };
  // The response is not used, so it does not have to be JSON.
  const parseAs = isFile || !hasResponseData(operationId) ? 'text' : undefined;
  return { params: { path, query, header }, body, parseAs, signal };
}

/** Validates a response against the contract. Throws if it does not fit. */
export function parseResponse<Id extends ServerOperation>(
  operationId: Id,
  { data, response }: OperationResult,
): ResponseData<Id> {
  const record = parseResponseData(operationId, data);
  if (record !== INVALID) return record as ResponseData<Id>;
  // Throws a clearer error if there is no data at all.
  unwrap({ data, response });
  throw new TransportError('unreadable', {
    message: `unreadable answer of ${operationId}`,
    status: response.status,
    requestId: response.headers.get('x-request-id'),
    operationId,
  });
}

/**
 * Creates the function that calls an operation and validates its response. For operations whose 404 means "none", the
 * function returns null then.
 */
export const createServerCall =
  (invoke: Invoke) =>
  async <Id extends ServerOperation>(
    operationId: Id,
    ...[options]: CallArguments<Id>
  ): Promise<ResponseData<Id>> => {
    try {
      return parseResponse(
        operationId,
        await invoke(operationId, toInvokeOptions(operationId, options ?? {})),
      );
    } catch (error) {
      if (!isApiError(error) || error.status !== 404 || !isNullOn404(operationId)) throw error;
      return null as unknown as ResponseData<Id>;
    }
  };
