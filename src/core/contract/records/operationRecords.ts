import type { Parser } from '../parsers';
import type { OperationId } from '../registry';

/** The data of a request and its response. Without `response`, the app ignores the data in the response. */
export interface OperationRecords {
  /** The query parameters. Those in the path are known from the registry. */
  query?: Parser<object>;
  body?: Parser<unknown>;
  response?: Parser<unknown>;
  /** The server responds with status 404 when there is no record. The app then gets null. */
  nullOn404?: true;
}
export type DomainOperations = { [Id in OperationId]?: OperationRecords };
