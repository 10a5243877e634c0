import type { OperationId } from '@/core/contract/registry';
import type { Body, PathName, ResponseData, ServerOperation } from '@/core/contract/serverOperations';
import type { Account } from './accounts';
import type { State } from './state';

/** What a handler receives. */
export interface OperationRequest<Id extends OperationId = OperationId> {
  method: string;
  /** A decoded path parameter, by its name in the registry. */
  param(name: PathName<Id>): string;
  query: URLSearchParams;
  headers: Headers;
  /**
   * The parsed JSON body, or an empty record. The type describes what the app sends; other clients may send anything.
   */
  body: ReceivedBody<Id>;
  /** The signed-in user. Null without a valid token. */
  caller: Account | null;
  /** The signed-in user, for operations that require one. Without a user, reading this responds with 401. */
  account: Account;
  /** The session of the access token. Empty when no user is signed in. */
  sessionId: string;
  state: State;
  /** Time of the request in epoch milliseconds. */
  now: number;
  /** Aborted when the client disconnects. */
  signal: AbortSignal;
  /** Closes the connection, as if the network had failed. */
  disconnect(): void;
}

// biome-ignore lint/suspicious/noExplicitAny: the contract does not describe this body.
type ReceivedBody<Id> = Id extends ServerOperation ? Body<Id> : any;

type Returned<Data> = Response | Data | ((now: number) => Data) | Promise<Response | Data>;

/**
 * Returns the response data (nothing means 204) or a whole `Response`, or throws an `HttpProblem`. If it returns a
 * function, that creates the data again for every repeat with the same idempotency key, so that URLs and tokens in it
 * are still valid.
 */
export type Handler<Id extends OperationId = OperationId> = (
  request: OperationRequest<Id>,
) => Id extends ServerOperation
  ? ResponseData<Id> extends undefined
    ? Returned<void>
    : Returned<ResponseData<Id>>
  : Returned<void>;

export type Handlers = { [Id in OperationId]?: Handler<Id> };
