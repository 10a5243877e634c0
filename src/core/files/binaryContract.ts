export type BinaryContractReason =
  'invalid-operation' | 'invalid-range' | 'unexpected-status' | 'invalid-headers' | 'body-length-mismatch';

/** The request for a download was invalid, or the response is inconsistent. */
export class BinaryContractError extends Error {
  override readonly name = 'BinaryContractError';

  constructor(readonly reason: BinaryContractReason) {
    super(`binary contract rejected: ${reason}`);
  }
}

export interface BinaryHeadResult {
  status: 200 | 206;
  contentLength: number;
  /** The number of bytes in the whole file. */
  totalLength: number;
  contentRange: string | null;
}

export const isLength = (value: number) => Number.isSafeInteger(value) && value > 0;

export function assertSingleRange(range?: string): void {
  if (range !== undefined && !/^bytes=(\d+-\d*|-\d+)$/.test(range)) {
    throw new BinaryContractError('invalid-range');
  }
}

/** Returns the size of the whole file; null when the header does not match the length of the response. */
function totalOfRange(contentRange: string, contentLength: number): number | null {
  const [, first, last, total] = (/^bytes (\d+)-(\d+)\/(\d+)$/.exec(contentRange) ?? []).map(Number);
  const isWhole = Number(last) - Number(first) + 1 === contentLength && Number(total) > Number(last);
  return isWhole && total ? total : null;
}

export function inspectResponse({ status, headers }: Response): BinaryHeadResult {
  if (status !== 200 && status !== 206) throw new BinaryContractError('unexpected-status');
  const length = headers.get('content-length') ?? '';
  const contentLength = /^[1-9]\d*$/.test(length) ? Number(length) : 0;
  const contentRange = headers.get('content-range');
  const isWhole = status === 200 && contentRange === null;
  const totalLength = isWhole
    ? contentLength
    : status === 206 && totalOfRange(contentRange ?? '', contentLength);
  if (!isLength(contentLength) || !totalLength) throw new BinaryContractError('invalid-headers');
  return { status, contentLength, totalLength, contentRange };
}
