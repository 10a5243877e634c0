import { dynamicType } from '@/ui/primitives/tokens';
import { isProse, type ReaderAtomicBlock, type ReaderBlock, type ReaderProseBlock } from '../block';
import type { ReaderSettings } from '../settings';

// Sizes in points. What is drawn has to agree with what the pages were cut for, so both take them from here.

/** The share of the page's width that text takes. */
export const READER_COLUMN_SHARE: Record<ReaderSettings['pageWidth'], number> = {
  narrow: 0.72,
  medium: 0.84,
  wide: 0.94,
};
/** The line beside a quotation, and the space between the two. */
export const READER_QUOTE_RULE = 2;
export const READER_QUOTE_PADDING = 12;
const MIN_MARKER_WIDTH = 32;

const MAX_IMAGE_HEIGHT = 252;
/** The card that stands for a picture which is not asked for: its frame, and its lines, which grow with the system's. */
const REFUSED_IMAGE_FRAME = 64;
const REFUSED_IMAGE_LINES = 100;
const DIVIDER_HEIGHT = 32;
const MIN_BOX_HEIGHT = 96;
const BOX_PADDING = 40;
const TABLE_BUTTON_HEIGHT = 48;

type Type = Pick<ReaderSettings, 'fontSize' | 'lineHeight'>;

/** The column in which the marker of a list item stands; `fontSize` is the size in which it is drawn. */
export const readerMarkerWidth = (marker: string, fontSize: number): number =>
  Math.max(MIN_MARKER_WIDTH, Math.ceil(marker.length * 0.5 * fontSize + 8));

/** What stands beside the text of a block. */
export function readerProseInset(block: ReaderProseBlock, fontSize: number): number {
  if (block.kind === 'blockquote') return READER_QUOTE_RULE + READER_QUOTE_PADDING;
  return block.kind === 'list-item' && block.marker ? readerMarkerWidth(block.marker, fontSize) : 0;
}

/** The size of a block's text, and the height of its lines. */
export function readerProseType(block: ReaderProseBlock, { fontSize, lineHeight }: Type): Type {
  const factor = block.kind === 'heading' ? (block.level > 2 ? 1.1 : 1.25) : 1;
  const size = factor === 1 ? fontSize : Math.round(fontSize * factor);
  return { fontSize: size, lineHeight: Math.round(size * lineHeight) };
}

/** The height that a block wants which cannot be cut; `lineHeight` is that of a line of text. */
export function readerAtomicHeight(block: ReaderAtomicBlock, lineHeight: number, fontScale: number): number {
  const boxOf = (lines: number) => Math.max(MIN_BOX_HEIGHT, lines * lineHeight + BOX_PADDING);
  switch (block.kind) {
    case 'divider':
      return DIVIDER_HEIGHT;
    case 'image':
      return block.image.uri
        ? MAX_IMAGE_HEIGHT
        : REFUSED_IMAGE_FRAME + REFUSED_IMAGE_LINES * Math.min(fontScale, dynamicType.uiMaxScale);
    case 'table':
      return boxOf(block.rows.length) + TABLE_BUTTON_HEIGHT;
    case 'code':
      return boxOf(block.text.split('\n').length);
    case 'mermaid':
      return boxOf(Math.max(2, block.diagram.edges.length));
  }
}

/** The space between two paragraphs: a line, and at least `floor`. */
export const readerBlockGapPx = (fontSize: number, lineHeight: number, floor = 0): number =>
  Math.max(floor, Math.round(fontSize * lineHeight) || 0);

export const readerCompactGapPx = (fontSize: number): number => Math.max(12, Math.round(fontSize * 0.75));

/** The space above a block that is not the first. Paragraphs stand apart; lists and pictures keep closer. */
export function readerAuthoredGapBefore(
  block: ReaderBlock,
  { fontSize, lineHeight, floorPx, compactPx }: Type & { floorPx?: number; compactPx: number },
): number {
  const isClose =
    !isProse(block) ||
    block.kind === 'list-item' ||
    (block.kind === 'paragraph' && block.presentationBreakBefore === 'none');
  return isClose ? compactPx : readerBlockGapPx(fontSize, lineHeight, floorPx);
}
