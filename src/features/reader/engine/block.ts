/** A run of text in one style. */
export interface ReaderInlineSpan {
  text: string;
  style: 'plain' | 'strong' | 'emphasis' | 'strike' | 'code' | 'link' | 'footnote-ref';
  /** The address of a link, already checked with `safeReaderLinkHref`. */
  href?: string;
}

interface Anchored {
  /**
   * The block's offset in the plain text that the server checks excerpts against, counted in Unicode characters.
   * Without it, no excerpt can be saved from the block.
   */
  sourceScalarStart?: number;
}

interface Prose extends Anchored {
  inline: ReaderInlineSpan[];
}

/** Running text, which may continue on the next page. */
export type ReaderProseBlock =
  | (Prose & {
      kind: 'paragraph';
      /** In a plain text: what separates this paragraph from the previous one. */
      presentationBreakBefore?: 'none' | 'hard-line' | 'paragraph';
    })
  | (Prose & { kind: 'heading'; level: number })
  | (Prose & {
      kind: 'blockquote';
      /** Whether this is a further line of the quotation above. */
      continuesQuote?: boolean;
    })
  | (Prose & {
      kind: 'list-item';
      /** Such as "3." or "•". A footnote has no marker, because its text starts with its number. */
      marker?: string;
      footnoteId?: string;
    });

export interface ReaderImageRef {
  /** The address to load the image from; null when the image is not on the publisher's own host. */
  uri: string | null;
  /** The address as written, to be displayed; null when it is not safe. */
  sourceUri: string | null;
  alt: string;
  title: string | null;
  syntax: 'markdown' | 'html';
}

export interface ReaderMermaidDiagram {
  direction: 'LR' | 'RL' | 'TB' | 'BT';
  /** The arrows, each with the texts of the two boxes that it connects. */
  edges: { from: string; to: string }[];
  /** Whether the diagram can be shown. If not, its source is shown. */
  supported: boolean;
  source: string;
}

/** Blocks that are never split across two pages. */
export type ReaderAtomicBlock =
  | { kind: 'code'; text: string; language: string | null }
  | { kind: 'mermaid'; diagram: ReaderMermaidDiagram }
  | ({ kind: 'table'; rows: string[][] } & Anchored)
  | { kind: 'image'; image: ReaderImageRef }
  | { kind: 'divider' };

/** A text in the reader is a flat list of blocks. Blocks are immutable. */
export type ReaderBlock = ReaderProseBlock | ReaderAtomicBlock;

export const isProse = (block: ReaderBlock): block is ReaderProseBlock => 'inline' in block;
