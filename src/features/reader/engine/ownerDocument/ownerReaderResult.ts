import type { PageRef } from '@/core/contract/pageRef';
import type { ProjectionBlock } from '@/core/contract/records/documents';
import type { CaptureContext } from './captureContext';

/** A block of the projection: the plain text of a document, against which the server checks excerpts. */
export type ReaderProjectionBlock = ProjectionBlock;

export interface SourceRevision {
  kind: 'wiki_release' | 'scripture_release' | 'ebook_release' | 'publisher_release';
  id: string;
  generation: string;
}

/**
 * A document for the reader: either verified, with everything that excerpts need, or as text that can only be copied.
 */
export type OwnerReaderResult =
  | {
      kind: 'verified';
      text: string;
      markdown: false;
      pageRef: PageRef;
      contentLocale: string;
      sourceRevision: SourceRevision;
      blocks: ReaderProjectionBlock[];
      captureState: 'saveable' | 'not-saveable';
      captureContext: CaptureContext;
    }
  | {
      kind: 'copy-only';
      text: string;
      markdown: boolean;
      /** The first fault that was found, for debugging. */
      reason:
        | 'reviewed-source-disabled'
        | 'owner-group-missing'
        | 'identity-mismatch'
        | 'projection-invalid'
        | 'projection-mismatch'
        | 'capture-invalid';
    };
