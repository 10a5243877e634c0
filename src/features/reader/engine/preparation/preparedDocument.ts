import type { ReaderBlock } from '../block';

/** A richer form of a text, shown in place of the plain one that excerpts are checked against. */
export interface ReaderPresentation {
  /** In the reading markup. */
  source: string;
  /**
   * How far it can be trusted: it is shown only where it says word for word what the plain text says, or always,
   * since it has the same revision or came in the same answer.
   */
  authority: 'projection-parity' | 'revision-matched' | 'same-response';
}

export interface PreparedReaderDocument {
  blocks: ReaderBlock[];
  /** The text that selections count in. */
  selectionSource: string;
  /** Whether any block of a presentation was found in that text. */
  mappedSelection: boolean;
  usedRichPresentation: boolean;
  fallbackReason: 'projection-parity-failed' | null;
}
