import { isApiError, TransportError } from '@/core/contract/callErrors';
import { OPERATION_DEFINITIONS, type OperationId } from '@/core/contract/registry';
import {
  type Answer,
  type Body,
  hasAnswer,
  INVALID,
  type Params,
  readAnswer,
  type ServerOperation,
  saysNoneWith404,
} from '@/core/contract/serverOperations';
import { unwrap } from './client';
import { newIdempotencyKey } from './idempotencyKey';
import { isWriteOperation } from './lookup';
import type { Invoke, InvokeOptions, OperationResult } from './types';

interface CommonOptions {
  /**
   * Names what the user has done: the server does it once, however often the request arrives. A repeat gives the key
   * of its first try; left out, every write has one of its own.
   */
  key?: string;
  /** The version that a change is made to, where the body does not name it. */
  ifMatch?: string | number;
  signal?: AbortSignal;
}

type IsOptional<Part> = Part extends undefined ? true : Partial<Part> extends Part ? true : false;
type OptionsPart<Name extends string, Part> =
  IsOptional<Part> extends true ? { [Each in Name]?: Part } : { [Each in Name]: Part };

/** `params` are the parts of the address by their names: those of its path, and the rest behind the "?". */
export type CallOptions<Id extends ServerOperation> = CommonOptions &
  OptionsPart<'params', Params<Id>> &
  OptionsPart<'body', Body<Id>>;

export type CallArguments<Id extends ServerOperation> =
  Partial<CallOptions<Id>> extends CallOptions<Id> ? [options?: CallOptions<Id>] : [options: CallOptions<Id>];

type Values = Record<string, string | number>;

/** The request that the options describe. */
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
  // Of an answer that nobody looks at, any form will do.
  const parseAs = isFile || !hasAnswer(operationId) ? 'text' : undefined;
  return { params: { path, query, header }, body, parseAs, signal };
}

/** The answer as the contract describes it. Fails when it is something else. */
export function parseResponse<Id extends ServerOperation>(
  operationId: Id,
  { data, response }: OperationResult,
): Answer<Id> {
  const record = readAnswer(operationId, data);
  if (record !== INVALID) return record as Answer<Id>;
  // Says so in its own words when there is no data at all.
  unwrap({ data, response });
  throw new TransportError('unreadable', {
    message: `unreadable answer of ${operationId}`,
    status: response.status,
    requestId: response.headers.get('x-request-id'),
    operationId,
  });
}

/** Calls an operation with what the contract says it takes, and reads its answer. */
export const createServerCall =
  (invoke: Invoke) =>
  async <Id extends ServerOperation>(
    operationId: Id,
    ...[options]: CallArguments<Id>
  ): Promise<Answer<Id>> => {
    try {
      return parseResponse(
        operationId,
        await invoke(operationId, toInvokeOptions(operationId, options ?? {})),
      );
    } catch (error) {
      if (!isApiError(error) || error.status !== 404 || !saysNoneWith404(operationId)) throw error;
      return null as unknown as Answer<Id>;
    }
  };
