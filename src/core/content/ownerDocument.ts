import type { CaptureDescriptor } from '@/core/contract/records/documents';
import { isRecord } from '@/core/isRecord';
import type { OperationId } from '@/core/operations';

// Checks the responses with texts that only signed-in users can read.

export const MAX_DOCUMENT_BYTES = 524_288;

const CAPTURE_MODES = ['selection', 'wholeBlock', 'wholeSource'] as const;

export const isNonEmptyString = (value: unknown): value is string =>
  typeof value === 'string' && value !== '';

export function isCaptureDescriptor(value: unknown): value is CaptureDescriptor {
  if (!isRecord(value)) return false;
  const { state, descriptor, reason } = value;
  if (state !== 'saveable') {
    return state === 'not_saveable' && descriptor == null && typeof reason === 'string';
  }
  if (!isRecord(descriptor)) return false;
  const { contentLocale, modes } = descriptor;
  return (
    descriptor.schemaVersion === 'capture-descriptor-v1' &&
    isNonEmptyString(descriptor.captureRevision) &&
    isNonEmptyString(descriptor.captureProof) &&
    typeof descriptor.captureProofExpiresAt === 'string' &&
    descriptor.projectionVersion === 'plain-text-v1' &&
    (contentLocale == null || typeof contentLocale === 'string') &&
    isRecord(modes) &&
    CAPTURE_MODES.every((mode) => isRecord(modes[mode]))
  );
}

const valuesOf = (header: string | null) =>
  (header ?? '').split(',').map((part) => part.trim().toLowerCase());

/** Whether the response headers forbid caches to store it, so that it cannot reach another user. */
export function isPrivateResponse({ headers }: Response): boolean {
  const cacheControl = valuesOf(headers.get('cache-control'));
  return (
    cacheControl.includes('private') &&
    cacheControl.includes('no-store') &&
    !cacheControl.includes('public') &&
    valuesOf(headers.get('vary')).includes('authorization')
  );
}

/** The server has responded with something that does not match the contract. */
export class DocumentContractError<Reason extends string> extends Error {
  constructor(
    readonly operationId: OperationId,
    readonly reason: Reason,
  ) {
    super(`${operationId} contract violation: ${reason}`);
  }
}
