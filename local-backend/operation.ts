import type { OperationId } from '@/core/operations/registry';
import type { Account } from './accounts';
import type { State } from './state';

// biome-ignore lint/suspicious/noExplicitAny: a body is whatever the caller sent; the handler checks what it uses.
type RequestBody = any;

/** What a handler gets to know of one request. */
export interface OperationRequest {
  method: string;
  /** One part of the path by the name it has in the registry, decoded. */
  param(name: string): string;
  query: URLSearchParams;
  headers: Headers;
  /** The parsed JSON body; an empty record when there was none. */
  body: RequestBody;
  /** Who calls, or null without a valid token. */
  caller: Account | null;
  /** Who calls, for operations that nobody may call unsigned: a missing caller is answered with 401. */
  account: Account;
  /** The session behind the caller's token; empty when nobody is signed in. */
  sessionId: string;
  state: State;
  /** The moment of the request, in milliseconds. */
  now: number;
  /** Ends when the caller goes away. */
  signal: AbortSignal;
}

/** Returns the answer's data (nothing gives 204) or a whole `Response`, or throws an `HttpProblem`. */
export type Handler = (request: OperationRequest) => unknown;
export type Handlers = { [Id in OperationId]?: Handler };

/** An answer in the server's error envelope. A handler that throws has changed nothing. */
export class HttpProblem extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
    message: string = code,
    readonly details?: Record<string, unknown>,
  ) {
    super(message);
  }
}

export function invalid(fields: Record<string, string>): HttpProblem {
  return new HttpProblem(422, 'VALIDATION_ERROR', 'the request is not valid', { fields });
}

export function notFound(what = 'record'): HttpProblem {
  return new HttpProblem(404, 'NOT_FOUND', `no such ${what}`);
}
