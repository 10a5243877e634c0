import type { OwnerReaderResult } from '@/features/reader/engine/ownerDocument/ownerReaderResult';
import type { ReaderPresentation } from '@/features/reader/engine/preparation/preparedDocument';

/**
 * Returns the props for the reader and for the text of a page. Excerpts can be saved only of a text that the server has
 * verified.
 */
export const readerText = (result: OwnerReaderResult, presentation?: ReaderPresentation) =>
  result.kind === 'verified'
    ? ({
        body: result.text,
        markdown: result.markdown,
        projectionBlocks: result.blocks,
        captureContext: result.captureContext,
        presentation,
        unavailableReason: 'owner-not-saveable',
      } as const)
    : ({
        body: result.text,
        markdown: result.markdown,
        unavailableReason: 'publisher-not-saveable',
      } as const);
