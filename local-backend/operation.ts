import type { OperationId } from '@/core/contract/registry';
import type { Answer, Body, PathName, ServerOperation } from '@/core/contract/serverOperations';
import type { Account } from './accounts';
import type { State } from './state';

/** What a handler gets to know of one request. */
export interface OperationRequest<Id extends OperationId = OperationId> {
  method: string;
  /** One part of the path by the name it has in the registry, decoded. */
  param(name: PathName<Id>): string;
  query: URLSearchParams;
  headers: Headers;
  /**
   * The parsed JSON body as the app sends it, or whatever another caller has sent; an empty record when there
   * was none.
   */
  body: ReceivedBody<Id>;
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

// biome-ignore lint/suspicious/noExplicitAny: a body of which the contract says nothing.
type ReceivedBody<Id> = Id extends ServerOperation ? Body<Id> : any;

type Returned<Data> = Response | Data | ((now: number) => Data) | Promise<Response | Data>;

/**
 * Returns the answer's data (nothing gives 204) or a whole `Response`, or throws an `HttpProblem`. A function that
 * gives the data is asked anew for every repeat of the request: for what would have expired by then.
 */
export type Handler<Id extends OperationId = OperationId> = (
  request: OperationRequest<Id>,
) => Id extends ServerOperation
  ? Answer<Id> extends undefined
    ? Returned<void>
    : Returned<Answer<Id>>
  : Returned<void>;

export type Handlers = { [Id in OperationId]?: Handler<Id> };
