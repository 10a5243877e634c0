import type { ReaderProjectionBlock } from '../ownerDocument/ownerReaderResult';
import { parseInSteps } from '../parseReaderDocument';
import { runAtOnce, type Work } from '../runInParts';
import { createProjectionParser } from './createProjectionParser';
import { mapReaderPresentationToProjection } from './mapReaderPresentationToProjection';
import type { PreparedReaderDocument, ReaderPresentation } from './preparedDocument';
import { readerCanonicalProjectionBlocks } from './readerCanonicalProjectionBlocks';

export interface ReaderSource {
  /** The text that the server checks excerpts against. */
  canonicalSource: string;
  /** Whether that text is in the reading markup. */
  canonicalMarkdown: boolean;
  /** The blocks of that text, if the server's document was verified. */
  projectionBlocks?: ReaderProjectionBlock[];
  presentation?: ReaderPresentation;
}

/**
 * Chooses which form of a text is shown, and finds the offset of each block in the text that excerpts are checked
 * against.
 */
export function* prepareInSteps({
  canonicalSource,
  canonicalMarkdown,
  projectionBlocks = [],
  presentation,
}: ReaderSource): Work<PreparedReaderDocument> {
  const aligned =
    presentation &&
    mapReaderPresentationToProjection(
      yield* parseInSteps(presentation.source, {
        markdown: true,
        parser: createProjectionParser(projectionBlocks),
      }),
      projectionBlocks,
    );
  if (aligned && (aligned.parity || presentation.authority !== 'projection-parity')) {
    return {
      blocks: aligned.blocks,
      selectionSource: canonicalSource,
      usedRichPresentation: true,
      fallbackReason: null,
    };
  }
  const blocks = yield* parseInSteps(canonicalSource, { markdown: canonicalMarkdown });
  return {
    blocks: canonicalMarkdown
      ? blocks
      : readerCanonicalProjectionBlocks(blocks, canonicalSource, projectionBlocks),
    selectionSource: canonicalSource,
    usedRichPresentation: canonicalMarkdown && !presentation,
    fallbackReason: presentation ? 'projection-parity-failed' : null,
  };
}

export const prepareReaderDocument = (source: ReaderSource): PreparedReaderDocument =>
  runAtOnce(prepareInSteps(source));
