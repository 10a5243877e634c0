// Texts that only signed-in users can load. `core/content/` checks these documents.

import type { EBOOK_PUBLISHER_DOCUMENT_SCHEMA } from '../content';
import type { PageRef } from '../pageRef';
import { typed } from '../parsers';
import type { DomainOperations } from './operationRecords';

type CaptureMode = 'selection' | 'wholeBlock' | 'wholeSource';

/** The data to send when saving an excerpt. It proves that the excerpt comes from a text that the server has sent. */
export interface SaveableCapture {
  state: 'saveable';
  descriptor: {
    schemaVersion: 'capture-descriptor-v1';
    captureRevision: string;
    captureProof: string;
    /** ISO 8601. */
    captureProofExpiresAt: string;
    projectionVersion: 'plain-text-v1';
    contentLocale: string | null;
    modes: Record<CaptureMode, Record<string, unknown>>;
  };
}

/** Whether excerpts of a document can be saved as notes. */
export type CaptureDescriptor = SaveableCapture | { state: 'not_saveable'; descriptor: null; reason: string };

export interface ArchiveScriptDocument {
  schema: 'quillspire.video-archive-script/1';
  projectionVersion: 'plain-text-v1';
  contentLocale: 'zh-Hans' | 'en';
  title: string;
  publishedAt: string;
  scriptText: string;
  pageRef: { surface: 'archive'; pageId: string };
  capture: CaptureDescriptor;
}

/** A part of a plain text. Offsets and lengths count Unicode code points; `end` is exclusive. */
export interface ProjectionBlock {
  blockIndex: number;
  blockKind: 'prose' | 'code' | 'table';
  text: string;
  start: number;
  end: number;
  scalarLength: number;
  utf8ByteLength: number;
}

/** The text of a document without its markup. Excerpts are checked against it. */
export interface PlainTextProjection {
  schemaVersion: 'plain-text-v1';
  text: string;
  scalarLength: number;
  utf8ByteLength: number;
  blocks: ProjectionBlock[];
}

/** Additional fields that a text has for signed-in users. The text reader checks them before it uses them. */
export interface OwnerDocumentFields {
  pageRef: PageRef;
  contentLocale: string;
  sourceRevision: { kind: string; id: string; generation: string };
  projection: PlainTextProjection;
  capture: CaptureDescriptor;
}

const part = <Name extends keyof OwnerDocumentFields>() => typed<OwnerDocumentFields[Name] | undefined>();
/** The same fields within a public record. */
export const ownerDocumentFields = {
  pageRef: part<'pageRef'>(),
  contentLocale: part<'contentLocale'>(),
  sourceRevision: part<'sourceRevision'>(),
  projection: part<'projection'>(),
  capture: part<'capture'>(),
};

type DocumentIdentity =
  | { kind: 'chapter'; key: string; authoredChapterNumber: number; chapterKey: string; sectionKey: null }
  | {
      kind: 'preface';
      key: 'preface';
      authoredChapterNumber: null;
      chapterKey: null;
      sectionKey: 'preface';
    };

export interface EbookPublisherDocument {
  schema: typeof EBOOK_PUBLISHER_DOCUMENT_SCHEMA;
  editionSlug: string;
  variantKey: string;
  title: string;
  contentLocale: string;
  sourceRevision: { kind: 'publisher_release'; id: string; generation?: string };
  pageRef: { surface: 'ebook'; pageId: string };
  document: DocumentIdentity;
  projection: PlainTextProjection;
  capture?: CaptureDescriptor;
}

export const documentOperations = {
  getVideoArchiveScript: { response: typed<ArchiveScriptDocument>() },
  getEbookPublisherDocument: {
    query: typed<{ variantKey: string }>(),
    response: typed<EbookPublisherDocument>(),
  },
} satisfies DomainOperations;
