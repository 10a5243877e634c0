import { INVALID, type Parser } from './parsers';
import * as domains from './records';
import type { DomainOperations, OperationRecords } from './records/operationRecords';
import type { OPERATION_DEFINITIONS, OperationId } from './registry';

type Domain = (typeof domains)[keyof typeof domains];
type IdsOf<Each> = Each extends unknown ? keyof Each : never;
type Of<Id extends ServerOperation> = Extract<Domain, Record<Id, unknown>>[Id];
type ReadOr<Part, Fallback> = Part extends Parser<infer Value> ? Value : Fallback;

/** The operations whose data is defined in `records/`. Only these can be called. */
export type ServerOperation = IdsOf<Domain>;

export type ResponseData<Id extends ServerOperation> =
  Of<Id> extends { response: infer Part } ? ReadOr<Part, never> : undefined;
export type Body<Id extends ServerOperation> =
  Of<Id> extends { body: infer Part } ? ReadOr<Part, never> : undefined;
type NamesIn<Path> = Path extends `${string}{${infer Name}}${infer Rest}` ? Name | NamesIn<Rest> : never;
export type PathName<Id extends OperationId> = NamesIn<(typeof OPERATION_DEFINITIONS)[Id]['path']>;
type InPath<Id extends OperationId> = { [Name in PathName<Id>]: string | number };
export type Params<Id extends ServerOperation> =
  Of<Id> extends { query: infer Part }
    ? InPath<Id> & ReadOr<Part, never>
    : [PathName<Id>] extends [never]
      ? undefined
      : InPath<Id>;

let records: DomainOperations | undefined;

function recordsOf(operationId: OperationId): OperationRecords | undefined {
  records ??= Object.assign({}, ...Object.values(domains)) as DomainOperations;
  return records[operationId];
}

/** Returns the data of a response, or INVALID when it does not match the definition in `records/`. */
export function parseResponseData(operationId: OperationId, value: unknown): unknown {
  const read = recordsOf(operationId)?.response;
  return read ? read(value) : value;
}

export const hasResponseData = (operationId: OperationId): boolean =>
  recordsOf(operationId)?.response !== undefined;

export const hasBody = (operationId: OperationId): boolean => recordsOf(operationId)?.body !== undefined;

export const isNullOn404 = (operationId: OperationId): boolean => recordsOf(operationId)?.nullOn404 === true;

export { INVALID };
