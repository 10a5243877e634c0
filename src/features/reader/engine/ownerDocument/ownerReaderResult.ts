import type { PageRef } from '@/core/contract/pageRef';
import type { ProjectionBlock } from '@/core/contract/records/documents';
import type { CaptureContext } from './captureContext';

/** A part of the plain text that the server vouches for. */
export type ReaderProjectionBlock = ProjectionBlock;

export interface SourceRevision {
  kind: 'wiki_release' | 'scripture_release' | 'ebook_release' | 'publisher_release';
  id: string;
  generation: string;
}

/** A document of the server for the reader: with all that excerpts need, or as text that can only be copied. */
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
      /** The first thing found wrong, for whoever looks into it. */
      reason:
        | 'reviewed-source-disabled'
        | 'owner-group-missing'
        | 'identity-mismatch'
        | 'projection-invalid'
        | 'projection-mismatch'
        | 'capture-invalid';
    };
