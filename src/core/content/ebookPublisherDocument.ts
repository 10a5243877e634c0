import { EBOOK_PUBLISHER_DOCUMENT_SCHEMA } from '@/core/contract/content';
import type { EbookPublisherDocument } from '@/core/contract/records/documents';
import { isRecord } from '@/core/isRecord';
import { unwrap } from '@/core/operations';
import type { Invoke } from '@/core/operations/types';
import {
  DocumentContractError,
  isCaptureDescriptor,
  isNonEmptyString,
  isPrivateResponse,
  MAX_DOCUMENT_BYTES,
} from './ownerDocument';
import { isPlainTextProjection } from './plainTextProjection';
import { utf8ByteLength } from './unicodeLength';

export type EbookPublisherDocumentContractReason =
  | 'invalid-request-identity'
  | 'response-cache-policy'
  | 'response-shape'
  | 'response-identity'
  | 'response-size';

export class EbookPublisherDocumentContractError extends DocumentContractError<EbookPublisherDocumentContractReason> {
  override readonly name = 'EbookPublisherDocumentContractError';

  constructor(reason: EbookPublisherDocumentContractReason) {
    super('getEbookPublisherDocument', reason);
  }
}

export interface EbookPublisherDocumentPort {
  /** Loads one chapter by its number, or the "preface", of a publisher's book for a signed-in user. */
  load(
    editionSlug: string,
    documentKey: string,
    variantKey: string,
    signal?: AbortSignal,
  ): Promise<EbookPublisherDocument>;
}

interface DocumentRequest {
  editionSlug: string;
  documentKey: string;
  variantKey: string;
}

const EDITION_SLUG = /^[a-z0-9]+(?:-[a-z0-9]+)*$/;
const DOCUMENT_KEY = /^(?:preface|[1-9]\d{0,5})$/;

function isRequestedDocument(document: unknown, documentKey: string): boolean {
  if (!isRecord(document) || document.key !== documentKey) return false;
  const { kind, authoredChapterNumber, chapterKey, sectionKey } = document;
  return documentKey === 'preface'
    ? kind === 'preface' && authoredChapterNumber == null && chapterKey == null && sectionKey === 'preface'
    : kind === 'chapter' &&
        authoredChapterNumber === Number(documentKey) &&
        isNonEmptyString(chapterKey) &&
        sectionKey == null;
}

function findViolation(body: unknown, request: DocumentRequest): EbookPublisherDocumentContractReason | null {
  if (!isRecord(body)) return 'response-shape';
  const { sourceRevision, pageRef, projection } = body;
  const hasShape =
    body.schema === EBOOK_PUBLISHER_DOCUMENT_SCHEMA &&
    body.editionSlug === request.editionSlug &&
    body.variantKey === request.variantKey &&
    isNonEmptyString(body.title) &&
    isNonEmptyString(body.contentLocale) &&
    isRecord(sourceRevision) &&
    sourceRevision.kind === 'publisher_release' &&
    isNonEmptyString(sourceRevision.id);
  if (!hasShape) return 'response-shape';

  // The page whose ID is the slug itself is the table of contents.
  const isPageOfDocument =
    isRecord(pageRef) &&
    pageRef.surface === 'ebook' &&
    isNonEmptyString(pageRef.pageId) &&
    pageRef.pageId !== request.editionSlug;
  if (!isPageOfDocument || !isRequestedDocument(body.document, request.documentKey)) {
    return 'response-identity';
  }

  if (!isRecord(projection) || !isNonEmptyString(projection.text)) return 'response-shape';
  if (utf8ByteLength(projection.text) > MAX_DOCUMENT_BYTES) return 'response-size';
  const isValid =
    isPlainTextProjection(projection) && (body.capture === undefined || isCaptureDescriptor(body.capture));
  return isValid ? null : 'response-shape';
}

export function createEbookPublisherDocumentPort(invoke: Invoke): EbookPublisherDocumentPort {
  return {
    async load(editionSlug, documentKey, variantKey, signal) {
      if (!EDITION_SLUG.test(editionSlug) || !DOCUMENT_KEY.test(documentKey)) {
        throw new EbookPublisherDocumentContractError('invalid-request-identity');
      }
      const result = await invoke<EbookPublisherDocument>('getEbookPublisherDocument', {
        params: { path: { editionSlug, documentKey }, query: { variantKey } },
        signal,
      });
      if (!isPrivateResponse(result.response)) {
        throw new EbookPublisherDocumentContractError('response-cache-policy');
      }
      const document = unwrap(result);
      const violation = findViolation(document, { editionSlug, documentKey, variantKey });
      if (violation) throw new EbookPublisherDocumentContractError(violation);
      return document;
    },
  };
}
