import type { ReaderBlock } from '../block';

/** A formatted version of a text. It is shown instead of the plain text that excerpts are checked against. */
export interface ReaderPresentation {
  /** In the reading markup. */
  source: string;
  /**
   * Why the formatted version can be trusted. With "projection-parity" it is shown only if it has the same words as the
   * plain text. Otherwise it is always shown: it has the same revision, or came in the same response.
   */
  authority: 'projection-parity' | 'revision-matched' | 'same-response';
}

export interface PreparedReaderDocument {
  blocks: ReaderBlock[];
  /** The text in which the offsets of selections are counted. */
  selectionSource: string;
  usedRichPresentation: boolean;
  fallbackReason: 'projection-parity-failed' | null;
}
