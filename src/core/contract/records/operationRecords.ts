import type { Reader } from '../read';
import type { OperationId } from '../registry';

/** What travels with one operation. Without `answer`, what the server says beyond yes and no is not looked at. */
export interface OperationRecords {
  /** What stands behind the "?" of the address. What stands in its path is known from the registry. */
  query?: Reader<object>;
  body?: Reader<unknown>;
  answer?: Reader<unknown>;
  /** The server says with a 404 that there is none. The answer is then null. */
  noneIs404?: true;
}
export type DomainOperations = { [Id in OperationId]?: OperationRecords };
