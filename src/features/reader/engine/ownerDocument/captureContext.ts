import type { PageRef } from '@/core/contract/pageRef';
import type { CaptureDescriptor } from '@/core/contract/records/documents';

/** The part of an ebook that an excerpt is from. */
export interface CaptureDimensions {
  variantKey?: string;
  chapterKey?: string;
  sectionKey?: string;
}

/** The data that the server needs in order to save an excerpt of a text. */
export interface CaptureContext extends CaptureDimensions {
  pageRef: PageRef;
  capture: CaptureDescriptor;
}
