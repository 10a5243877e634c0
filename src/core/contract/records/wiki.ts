import type { PageRef } from '../pageRef';
import { typed } from '../read';
import type { DomainOperations } from '../serverOperations';
import type { CaptureDescriptor, PlainTextProjection } from './documents';

/** What a text brings for whoever is signed in. The reader checks it before it trusts it. */
export interface OwnerDocumentFields {
  pageRef: PageRef;
  contentLocale: string;
  sourceRevision: { kind: string; id: string; generation: string };
  projection: PlainTextProjection;
  capture: CaptureDescriptor;
}

export interface WikiPageDetail extends Partial<OwnerDocumentFields> {
  page: {
    id: string;
    title: string;
    summary: string;
    contentMd: string;
    pageType: 'concept' | 'entity' | 'synthesis';
    /** ISO 8601. */
    updatedAt: string;
  };
  references: { id: string; footnoteLabel?: string; targetTitle: string }[];
  related: { id: string; slug: string; title: string }[];
}

export const wikiOperations = {
  getWikiPage: { answer: typed<WikiPageDetail>() },
} satisfies DomainOperations;
