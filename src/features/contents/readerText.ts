import type { OwnerReaderResult } from '@/features/reader/engine/ownerDocument/ownerReaderResult';
import type { ReaderPresentation } from '@/features/reader/engine/preparation/preparedDocument';

/** What the reader and a page's body take of a text. Only what the server vouches for can be saved from. */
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
