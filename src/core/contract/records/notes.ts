import type { PageRef } from '../pageRef';
import { typed } from '../read';
import type { DomainOperations } from '../serverOperations';

/** Names the text that an excerpt is from, with the proof that the reader has it from the server. */
export interface PageCaptureLocator {
  schemaVersion: 'page-capture-locator-v1';
  pageRef: PageRef;
  contentLocale: string;
  variantKey?: string;
  chapterKey?: string;
  sectionKey?: string;
  captureRevision: string;
  captureProof: string;
  projectionVersion: 'plain-text-v1';
}

/** An excerpt and where it stands in the plain text, counted in characters of Unicode; `end` is exclusive. */
export interface TextQuoteSelector {
  schemaVersion: 'text-quote-v1';
  blockKind: 'prose' | 'table';
  exact: string;
  prefix?: string;
  suffix?: string;
  start: number;
  end: number;
}

export interface SelectionExcerptRequest {
  capture: 'page_selection';
  source: PageCaptureLocator;
  selector: TextQuoteSelector;
}

/** Something that a person has kept, in their own words or in those of a text. */
export interface Note {
  id: string;
  body: string;
  annotation: string | null;
  contentVersion: number;
  source: { title: string; availability: string };
  capabilities: { canResolveSource: boolean; canDelete: boolean; canAnnotate: boolean };
}

export const noteOperations = {
  createNote: { body: typed<SelectionExcerptRequest>(), answer: typed<Note>() },
} satisfies DomainOperations;
