import { isCaptureDescriptor, isNonEmptyString, MAX_DOCUMENT_BYTES } from '@/core/content/ownerDocument';
import { isPlainTextProjection } from '@/core/content/plainTextProjection';
import type { EngagementSurface, PageRef } from '@/core/contract/pageRef';
import type { CaptureDescriptor, PlainTextProjection } from '@/core/contract/records/documents';
import { isRecord } from '@/core/isRecord';
import type { CaptureDimensions } from './captureContext';
import type { OwnerReaderResult, SourceRevision } from './ownerReaderResult';

const MAX_BLOCKS = 4096;
const NOT_SAVEABLE_REASONS = [
  'surface_not_supported',
  'streaming',
  'attachment_only',
  'recalled',
  'superseded',
  'policy_restricted',
  'content_too_long',
];

/** What the server's document has to match, so that a wrong one is not accepted. Missing fields are not compared. */
export interface OwnerReaderExpectation {
  surface: EngagementSurface;
  sourceKind: SourceRevision['kind'];
  pageId?: string;
  contentLocale?: string;
  variantKey?: string;
  captureDimensions?: CaptureDimensions;
  /** Whether the displayed text has to equal the projection, the plain text that the server checks excerpts against. */
  rawTextMustEqualProjection: boolean;
  enabled: boolean;
}

interface Identity {
  pageRef: PageRef;
  contentLocale: string;
  sourceRevision: SourceRevision;
}

function isExpected<Document extends Record<string, unknown>>(
  document: Document,
  expected: OwnerReaderExpectation,
): document is Document & Identity {
  const { pageRef, contentLocale, variantKey, sourceRevision } = document;
  return (
    isRecord(pageRef) &&
    pageRef.surface === expected.surface &&
    isNonEmptyString(pageRef.pageId) &&
    pageRef.pageId === (expected.pageId ?? pageRef.pageId) &&
    isNonEmptyString(contentLocale) &&
    contentLocale === (expected.contentLocale ?? contentLocale) &&
    variantKey === (expected.variantKey ?? variantKey) &&
    isRecord(sourceRevision) &&
    sourceRevision.kind === expected.sourceKind &&
    isNonEmptyString(sourceRevision.id) &&
    isNonEmptyString(sourceRevision.generation)
  );
}

/** Whether the blocks contain the whole text, except for line feeds between them. */
function areBlocksComplete({ text, blocks }: PlainTextProjection): boolean {
  let index = 0;
  let offset = 0;
  const follow = blocks.every((block) => {
    const gap = block.start - offset;
    const isFollowing = block.text !== '' && text.startsWith('\n'.repeat(gap), index);
    index += gap + block.text.length;
    offset = block.end;
    return isFollowing;
  });
  return follow && blocks[0]?.start === 0 && index === text.length;
}

/** The length is compared first, because the other checks read every character. */
const isReadable = (projection: unknown): projection is PlainTextProjection =>
  isRecord(projection) &&
  Number(projection.utf8ByteLength) <= MAX_DOCUMENT_BYTES &&
  isPlainTextProjection(projection) &&
  projection.blocks.length <= MAX_BLOCKS &&
  areBlocksComplete(projection);

const isLimit = (value: unknown) => Number.isInteger(value) && Number(value) > 0;

/**
 * Validates one way of saving excerpts: it is either supported, with a length limit, or not supported, with a reason.
 */
export function isCaptureMode(value: unknown): boolean {
  if (!isRecord(value)) return false;
  const { state, maxScalars, reason } = value;
  if (state === 'supported') return isLimit(maxScalars) && reason == null;
  return state === 'not_supported' && (maxScalars == null || isLimit(maxScalars)) && isNonEmptyString(reason);
}

function isCaptureOf(capture: unknown, contentLocale: string): capture is CaptureDescriptor {
  if (!isCaptureDescriptor(capture)) return false;
  if (capture.state === 'not_saveable') return NOT_SAVEABLE_REASONS.includes(capture.reason);
  const { captureProofExpiresAt, modes, ...descriptor } = capture.descriptor;
  return (
    descriptor.contentLocale === contentLocale &&
    !Number.isNaN(Date.parse(captureProofExpiresAt)) &&
    [modes.selection, modes.wholeBlock, modes.wholeSource].every(isCaptureMode)
  );
}

/**
 * Accepts a document from the server only if it is complete and the expected one. Otherwise `text` is shown, which can
 * be copied, but not saved as an excerpt.
 */
export function adaptOwnerReaderProjection(
  document: unknown,
  expected: OwnerReaderExpectation,
  text: string,
  markdown: boolean,
): OwnerReaderResult {
  const copyOnly = (reason: Extract<OwnerReaderResult, { kind: 'copy-only' }>['reason']) =>
    ({ kind: 'copy-only', text, markdown, reason }) as const;

  if (!expected.enabled) return copyOnly('reviewed-source-disabled');
  if (!isRecord(document)) return copyOnly('owner-group-missing');
  if (!isExpected(document, expected)) return copyOnly('identity-mismatch');
  const { projection, capture, pageRef, contentLocale, sourceRevision } = document;
  if (!isReadable(projection)) return copyOnly('projection-invalid');
  if (expected.rawTextMustEqualProjection && text !== projection.text) return copyOnly('projection-mismatch');
  if (!isCaptureOf(capture, contentLocale)) return copyOnly('capture-invalid');
  return {
    kind: 'verified',
    text: projection.text,
    markdown: false,
    pageRef,
    contentLocale,
    sourceRevision,
    blocks: projection.blocks,
    captureState: capture.state === 'saveable' ? 'saveable' : 'not-saveable',
    captureContext: { pageRef, ...expected.captureDimensions, capture },
  };
}
