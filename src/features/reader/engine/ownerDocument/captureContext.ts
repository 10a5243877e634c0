import type { PageRef } from '@/core/contract/pageRef';
import type { CaptureDescriptor } from '@/core/contract/records/documents';

/** Which part of an ebook an excerpt is from. */
export interface CaptureDimensions {
  variantKey?: string;
  chapterKey?: string;
  sectionKey?: string;
}

/** What saving an excerpt of a text takes. */
export interface CaptureContext extends CaptureDimensions {
  pageRef: PageRef;
  capture: CaptureDescriptor;
}
