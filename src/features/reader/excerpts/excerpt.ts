import type { SelectionExcerptRequest } from '@/core/contract/records/notes';
import { serverClock } from '@/core/operations';
import type { CaptureContext } from '../engine/ownerDocument/captureContext';
import type { ReaderRangeSelection } from '../engine/rangeSelection';

// An excerpt is a note whose text the server has found in its own copy of the document. So the request names the
// document, the proof that came with it, and the offsets of the text.

/** Why no excerpts can be saved from a text. With "no-server-copy", signing in does not change that. */
export type SelectionUnavailableReason =
  | 'no-server-copy'
  | 'owner-not-saveable'
  | 'publisher-not-saveable'
  | 'expired-or-mismatch'
  | 'archive-loader-pending';

const descriptorOf = (context: CaptureContext | undefined) => context?.capture.descriptor ?? null;

/** Whether the proof has expired according to the server's clock. */
export function isCaptureExpired(context: CaptureContext | undefined, now = serverClock.now()): boolean {
  const descriptor = descriptorOf(context);
  return descriptor !== null && !(Date.parse(descriptor.captureProofExpiresAt) > now);
}

/** Whether the server is expected to accept an excerpt of this text. */
export function canCreateSelectionExcerpt(
  context: CaptureContext | undefined,
  now = serverClock.now(),
): context is CaptureContext {
  const descriptor = descriptorOf(context);
  return (
    descriptor !== null &&
    Boolean(descriptor.contentLocale) &&
    descriptor.modes.selection.state === 'supported' &&
    !isCaptureExpired(context, now)
  );
}

/** Identifies the version of a text; null when no excerpts can be saved from it. */
export function captureSource(context: CaptureContext | undefined): string | null {
  const descriptor = descriptorOf(context);
  if (!context || !descriptor) return null;
  const { pageRef, variantKey = null, chapterKey = null, sectionKey = null } = context;
  const { captureRevision, captureProof, contentLocale } = descriptor;
  return JSON.stringify([
    pageRef.surface,
    pageRef.pageId,
    variantKey,
    chapterKey,
    sectionKey,
    captureRevision,
    captureProof,
    contentLocale,
  ]);
}

/** The request body for `createNote`. */
export function excerptRequest(
  selection: ReaderRangeSelection,
  context: CaptureContext,
): SelectionExcerptRequest {
  const { pageRef, variantKey, chapterKey, sectionKey, capture } = context;
  const { contentLocale, captureRevision, captureProof, projectionVersion } = capture.descriptor ?? {};
  if (!contentLocale || !captureRevision || !captureProof || !projectionVersion) {
    throw new Error('this text does not support excerpts');
  }
  const { blockKind = 'prose', exact, prefix, suffix, start, end } = selection;
  return {
    capture: 'page_selection',
    source: {
      schemaVersion: 'page-capture-locator-v1',
      pageRef,
      contentLocale,
      ...(variantKey && { variantKey }),
      ...(chapterKey && { chapterKey }),
      ...(sectionKey && { sectionKey }),
      captureRevision,
      captureProof,
      projectionVersion,
    },
    selector: {
      schemaVersion: 'text-quote-v1',
      blockKind,
      exact,
      ...(prefix && { prefix }),
      ...(suffix && { suffix }),
      start,
      end,
    },
  };
}

export function selectionUnavailableLabel(reason: SelectionUnavailableReason): string {
  if (reason === 'publisher-not-saveable' || reason === 'no-server-copy')
    return '此来源目前支持复制，暂不支持保存摘录';
  if (reason === 'expired-or-mismatch') return '来源已更新，请重新打开后再摘录';
  return '暂时无法核对来源，请重新打开来源后再试';
}
